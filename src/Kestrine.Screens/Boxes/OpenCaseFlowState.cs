using Kestrine.Screens.PrizeStage;

namespace Kestrine.Screens.Boxes;

/// <summary>Shows the parts of the template that belong only to some kinds of boxes.</summary>
public sealed class OpenCaseFlowState : TypedFlowMultiToggle<OpenCaseFlowState.State>
{
    public enum State
    {
        IsWishlist = 0, HasOptions = 1, ShowingOptionA = 2, ShowingOptionB = 3, ShowingCards = 4, ShowingGachaBox = 5,
        ShowingStarMilestoneElement = 6, IsLegendary = 7, ShowingWishlistCardsBoxReady = 8, ShowingWishlistCardsBoxNeedsSelecting = 9,
        ShowingWildCardCaseChoice = 10, ShowingCaseDisplayLabel = 11, IsBeatmapOptions = 12,
    }

    public void ShowBox(GachaBoxBoxProvider box)
    {
        Setup();
        var options = box.CardOptions;
        this[State.ShowingGachaBox] = options.Count == 0;
        this[State.IsWishlist] = options.Count == 0 && box.IsWishlistBox;
        this[State.IsBeatmapOptions] = options.Count == 0 && box.IsBeatmapOptions;
        this[State.ShowingCards] = options.Count > 0;
        this[State.ShowingCaseDisplayLabel] = options.Count == 1;
        this[State.ShowingOptionB] = options.Count > 1;
        this[State.ShowingOptionA] = options.Count > 1;
        this[State.HasOptions] = options.Count > 1;
        // Coins and gems don't go into a case, but into a counter.
        this[State.ShowingStarMilestoneElement] = options.Exists(static option => option.card?.currency != null);
        this[State.ShowingWildCardCaseChoice] = false;
        ShowWishes(null);
    }

    /// <param name="isReady">Whether the player has wished for enough songs. Null if none are needed.</param>
    public void ShowWishes(bool? isReady)
    {
        this[State.ShowingWishlistCardsBoxReady] = isReady == true;
        this[State.ShowingWishlistCardsBoxNeedsSelecting] = isReady == false;
    }
}
