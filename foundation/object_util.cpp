/*
 * Clones through the record type, so the copy has the object's actual class even when the caller
 * knows only the base.
 */
#include "foundation/object_util.h"

namespace Tessar::Assets::Scripts::Util {

std::shared_ptr<platform::Described> ObjectUtil::Clone(const platform::Described& RealObject) {
    auto& type = RealObject.GetRecordType();
    // Owned at once, so it is freed if copying throws.
    std::shared_ptr<platform::Described> copy(static_cast<platform::Described*>(type.create()));
    platform::CopyContext context;
    type.Copy(copy->RecordAddress(), const_cast<platform::Described&>(RealObject).RecordAddress(), context);
    return copy;
}

} // namespace Tessar::Assets::Scripts::Util
