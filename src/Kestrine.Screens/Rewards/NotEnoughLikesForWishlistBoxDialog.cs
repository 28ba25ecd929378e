using Kestrine.Game.UI.Looks;
using Kestrine.Screens.PrizeStage;

namespace Kestrine.Screens.Rewards;

/// <summary>
/// Tells the player that a box gives songs from their wishlist. If there are too few songs on the list, they can add some. Otherwise, they
/// can still change the list before the box is opened.
/// </summary>
public sealed class NotEnoughLikesForWishlistBoxDialog : UIDialog
{
    [Inject] readonly LikedBeatmapsSystem likedBeatmapsSystem = null!;

    [Authored] GachaBox2DElement gachaBox = null!;
    [Authored] BoxLight? boxLight = null;
    [Authored] TamberText boxNameLabel = null!, boxContentsLabel = null!;
    [Authored] TamberText boxesLeftLabel = null!;
    [Authored] UIButtonText toSongCollectionButton = null!;
    /// <summary>Visible if there are enough songs on the wishlist. If null, the player continues by closing the dialog.</summary>
    [Authored] UIButton? continueButton = null;
    [Authored] UIButton[] closeButtons = [];
    /// <summary>Has the state "BoxReadyToOpen".</summary>
    [Authored] FlowMultiToggle? state = null;

    /// <summary>Whether the player wants to choose songs for the wishlist now.</summary>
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
