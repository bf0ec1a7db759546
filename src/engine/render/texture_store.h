#pragma once

#include <algorithm>
#include <functional>
#include <span>

#include "engine/render/page_picture.h"
#include "engine/render/page_plan.h"
#include "engine/render/texture.h"
#include "engine/render/texture_array.h"

namespace engine {

/// Where small pictures lie together on large pages. Pictures go up when they are first drawn, all at once, and are let
/// go of when nobody has drawn them for a while: Texture::State tells what becomes of one.
struct TextureStore {
    static constexpr int PageWidth = PagePicture::PageWidth, PageHeight = PagePicture::PageHeight;
    static constexpr int MostHalved = 3;
    static constexpr long WorkOfFrame = long(PageWidth) * PageHeight;  // pixels that go up without a halt
    // Pages are layers of few arrays, so that a whole screen can go out in one call. The first array takes all that is
    // shown at once on most screens; what is too much for it comes in small ones, which go again.
    static constexpr int FirstBlock = 6, OtherBlock = 2;
    struct Page;

    static std::shared_ptr<Texture> Make(int width, int height, PixelSource read);
    static const PixelSource& SourceOf(const Texture& texture) { return texture.m_read; }
    static Picture Read(const Texture& texture);  ///< unpacks it

    /// What comes after so many pixels is left until it is next drawn; true when nothing was.
    static bool UploadWanted(long most = 1L << 40);
    static inline int stacks = 0;          ///< made so far
    static inline int uploads = 0;         ///< whoever made a list while this changed must begin anew
    static inline bool hasNew = false;     ///< made since the last drawing
    static inline bool isHurried = false;  ///< what draws now can't begin anew
    static inline bool isTight = false;    ///< what isn't drawn now makes room at once
    static inline bool isExact = false;    ///< what draws now is drawn only once: nothing may be blurred
    static void KeepHidden(bool on);       ///< see device::KeepHidden
    static void CleanUp();                 ///< before a frame: no list shows any more what has gone
    /// Nobody has looked for long: all that `look` finds gets its size at once.
    static void FitNow(const std::function<void()>& look);
    static void Forget();  ///< all pages are gone: what is packed goes up again, the rest shows nothing
    static int PageCount();

    static const Texture& White();
    static std::uint32_t NumberOf(const Texture& texture) { return texture.m_number; }
    /// Before it is drawn: how many pixels of the screen one of its own takes.
    static void Show(const Texture& texture, float scale) {
        Texture::Stay& stay = texture.m_stay;
        stay.shown = IsClaimed(stay) ? std::max(stay.shown, scale) : scale;
        if (scale > stay.sharp) NoteBlurred(texture);
    }
    static const TextureArray* Array(const Texture& texture) {
        if (!IsClaimed(texture.m_stay)) Claim(texture);
        return texture.m_stay.array;
    }
    // For the first texture of a run: pages of one block are the same, and a quad's layer tells which.
    static const TextureArray* Pages(const Texture& texture) {
        const TextureArray* array = Array(texture);
        return array->block ? array->block : array;
    }
    static std::uint8_t PageLayer(const Texture& texture) { return std::uint8_t(Array(texture)->layer); }
    /// The same with its size there, for effects that count in pixels of the drawing.
    static std::uint8_t LayerAndSize(const Texture& texture) {
        return std::uint8_t(PageLayer(texture) | texture.m_stay.halved << 6);
    }
    /// Edges of a part of the texture in its page: left, lower, right, upper.
    static Vec4 Edges(const Texture& texture, const Box& pixels);
    static const Sprite::Packed& Pack(const Sprite& sprite) {
        return sprite.packed.version == PlacesVersion() ? sprite.packed : PackAnew(sprite);
    }
    static const TextureArray* Array(const TextureStack& stack);  ///< none while there is no context

private:
    friend class Texture;
    using State = Texture::State;
    using Stay = Texture::Stay;

    static bool IsClaimed(const Stay& stay) { return stay.state > State::Unseen; }
    static void Claim(const Texture& texture);
    static void Want(const Texture& texture, State as);
    static void Free(const Texture& texture);  // its place stays as it is until CleanUp

    static int PlacesVersion() { return sprites::Version() + s_moves; }  // both only grow
    static inline int s_moves = 0;                                       // of pictures that left their places
    static const Sprite::Packed& PackAnew(const Sprite& sprite);

    static std::vector<std::uint32_t> Unpack(const Texture& texture);
    static void Write(const Texture& texture, const std::vector<std::uint32_t>& pixels);
    static void WriteAll(std::span<const Texture* const> textures);

    static void SetHalved(const Texture& texture, int halved);
    static void NoteBlurred(const Texture& texture);
    static void NoteTooLarge(const Texture& texture);
    static bool Fit();

    static void Leave(const Texture& texture);
    static void LeavePlace(const Texture& texture);
    static void LetGoOfUnseen(double patience, long smallest = 0);
    static void LookRound();
    static void AskWhoDraws();
    static void MakeRoom();
    static void GiveBack();
    static void Tidy();
    static void DropABlock();
    static void AddBlock();
    static bool Place(const Texture& texture, const Page* before = nullptr);
    static PagePicture OnPage(const Texture& texture);
    static PagePlan::Cells CellsOf(const Texture& texture);
    static long FindPlace(const Texture& texture);
};

}  // namespace engine
