#pragma once
// Reading fields that may be absent.

#include <flatbuffers/string.h>
#include <flatbuffers/vector.h>
#include <string>
#include <vector>

namespace Tessar {

// Walks a vector of a message; an absent one is empty.
template <class T> class Each {
public:
    using Iterator = typename flatbuffers::Vector<T>::const_iterator;
    explicit Each(const flatbuffers::Vector<T>* vector) : vector_(vector) {}
    Iterator begin() const { return vector_ ? vector_->begin() : Iterator(); }
    Iterator end() const { return vector_ ? vector_->end() : Iterator(); }
    size_t size() const { return vector_ ? vector_->size() : 0; }

private:
    const flatbuffers::Vector<T>* vector_;
};

template <class T> std::vector<T> ToList(const flatbuffers::Vector<T>* vector) {
    Each each(vector);
    return {each.begin(), each.end()};
}

inline std::string ToText(const flatbuffers::String* text) { return text ? text->str() : std::string(); }

} // namespace Tessar
