#pragma once
// The programs that run on the graphics card, in the language of OpenGL ES 3.

namespace platform::shaders {

extern const char* const Frame;      // stands before all others: what they share
extern const char* const MeshVertex; // with OUTLINE or SHADOW defined: for those passes
extern const char* const MeshPixel;  // with the surface's style defined: LIT, PLAIN, GHOST, ICON, BLOB; or a pass
extern const char* const BandVertex;
extern const char* const BandPixel;
extern const char* const BillboardVertex;
extern const char* const BillboardPixel;
extern const char* const ScreenVertex; // one triangle over everything
extern const char* const BrightPixel;  // what shines by itself, made smaller
extern const char* const BlurPixel;
extern const char* const FinalPixel;
extern const char* const CopyPixel;
extern const char* const FlatVertex; // the user interface
extern const char* const FlatPixel;

} // namespace platform::shaders
