using Kestrine.Game.UI.Looks;
using Kestrine.Screens.PrizeStage;

namespace Kestrine.Screens.Rewards;

/// <summary>A box gives songs from the wishlist. There are too few on it, or the player may look whether these are right.</summary>
public sealed class NotEnoughLikesForWishlistBoxDialog : UIDialog
{
    [Inject] readonly LikedBeatmapsSystem likedBeatmapsSystem = null!;

    [Authored] GachaBox2DElement gachaBox = null!;
    [Authored] BoxLight? boxLight = null;
    [Authored] TamberText boxNameLabel = null!, boxContentsLabel = null!;
    [Authored] TamberText boxesLeftLabel = null!;
    [Authored] UIButtonText toSongCollectionButton = null!;
    /// <summary>For whoever has enough wishes. Without it, they go on by closing the dialog.</summary>
    [Authored] UIButton? continueButton = null;
    [Authored] UIButton[] closeButtons = [];
    /// <summary>With "BoxReadyToOpen".</summary>
    [Authored] FlowMultiToggle? state = null;

    /// <summary>The player wants to choose some now.</summary>
    public bool IsConfirmed { get; private set; }

    [Inject]
    void Listen()
    {
        toSongCollectionButton.AddListener(() => Answer(true));
        AddExits(() => Answer(false), [continueButton, .. closeButtons]);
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
        if (boxLight) boxLight.Setup(box);
        if (box != null)
        {
            GachaBoxTO unopened = new(box.Root) { box = box };
            boxNameLabel.SetLoc(unopened.GetBoxName(gameConfig!));
            boxContentsLabel.SetLoc(unopened.GetGachaBoxContentInfo(gameConfig!));
        }
        var isReady = likedBeatmapsSystem.HasEnoughLikedSongsToOpen();
        if (state) state["BoxReadyToOpen"] = isReady;
        if (isReady) boxesLeftLabel.SetLoc("wishlist-box-ready");
        else boxesLeftLabel.SetLoc(GetMissingText(likedBeatmapsSystem));
        toSongCollectionButton.SetLoc(isReady ? "wishlist-box-edit" : "record-box-choose-songs");
        GameObjectUtils.SetActiveIfExists(continueButton, isReady);
        foreach (var button in closeButtons) button.Object.Active = !isReady || !continueButton;
    }

    public static TamberLangTranslator GetMissingText(LikedBeatmapsSystem likes)
    {
        if (likes.AreAllWishesInBoxes()) return TamberLang.GetTranslator("wishlist-all-in-boxes");
        var missing = Math.Max(1, likes.CountMissingWishes());
        return TamberLang.GetTranslator("wishlistNeedsMoreLikesDescription").Bind("num", missing).Bind("s", missing > 1 ? "s" : "");
    }
}
