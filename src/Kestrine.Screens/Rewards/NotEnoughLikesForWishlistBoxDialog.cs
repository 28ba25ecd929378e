using Kestrine.Screens.Boxes;

namespace Kestrine.Screens.Rewards;

/// <summary>A box gives songs from the wishlist, and there are too few on it.</summary>
public sealed class NotEnoughLikesForWishlistBoxDialog : UIDialog
{
    [Inject] readonly LikedBeatmapsSystem likedBeatmapsSystem = null!;

    [Authored] GachaBox2DElement gachaBox = null!;
    [Authored] TamberText boxesLeftLabel = null!;
    [Authored] UIButton toSongCollectionButton = null!;
    [Authored] UIButton[] closeButtons = [];

    /// <summary>The player wants to choose some now.</summary>
    public bool IsConfirmed { get; private set; }

    [Inject]
    void Listen()
    {
        toSongCollectionButton.AddListener(() => Answer(true));
        AddExits(() => Answer(false), closeButtons);
    }

    void Answer(bool confirmed)
    {
        if (!CanClose()) return;
        IsConfirmed = confirmed;
        Close();
    }

    public void Setup(GachaBoxTemplate? box)
    {
        IsConfirmed = false;
        gachaBox.Setup(box);
        boxesLeftLabel.SetLoc(GetMissingText(likedBeatmapsSystem));
    }

    public static TamberLangTranslator GetMissingText(LikedBeatmapsSystem likes) => TamberLang.GetTranslator("record-box-more-likes")
        .Bind("num", Math.Max(1, likes.GetTotalRequiredLikedBeatmapsForBoxSlot() - likes.GetTotalNumLikedAndUnownedBeatmaps()));
}
