#include <gmock/gmock.h>

#include "foundation/singleton.h"

// Each test begins without services and without objects that wait for the end of a frame.
struct LeaveNothing : testing::EmptyTestEventListener {
    void OnTestEnd(const testing::TestInfo&) override {
        Tessar::EndAllSingletons();
        platform::FrameBin::Empty();
    }
};

int main(int argc, char** argv) {
    testing::InitGoogleMock(&argc, argv);
    testing::UnitTest::GetInstance()->listeners().Append(new LeaveNothing);
    return RUN_ALL_TESTS();
}
