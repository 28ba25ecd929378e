using Kestrine.Screens.PrizeStage;

namespace Kestrine.Screens.Boxes;

/// <summary>One option of a box: a fan of cards of one kind.</summary>
public sealed class CardCaseSelectionVisualsElement : UIElement
{
    [Inject] readonly CasesSystem casesSystem = null!;

    [Authored] CardsFanElement hand = null!;
    [Authored] TamberText? cardCountLabel = null;
    [Authored] TamberText? nameLabel = null;
    /// <summary>The number of songs left in the case. Shown only if the player has to choose between options.</summary>
    [Authored] TamberText? songsLeftLabel = null;
    /// <summary>Shown if no songs are left in the case: says where the next one becomes available.</summary>
    [Authored] CaseUnlockDetailsElement? nextSong = null;
    [Authored] UIButton selectButton = null!;
    /// <summary>
    /// States: "ShowingCardCount"; "ShowingSelectionPulse" while the player can choose; then "Selected" or "NotSelected".
    /// </summary>
    [Authored] FlowMultiToggle? states = null;
    /// <summary>The case for the cards. Shown only if the player has to choose: afterwards the cards fly into a larger case.</summary>
    [Authored] CaseOpeningSequenceCaseElement? caseElement = null;

    Action? onSelected;

    public IReadOnlyList<CardElement> Cards => hand.Cards;

    [Inject]
    void Listen()
    {
        selectButton.AddListener(() => onSelected?.Invoke());
        selectButton.AddEnterListener(() => PressCards(true));
        selectButton.AddExitListener(() => PressCards(false));
    }

    void PressCards(bool isPressed)
    {
        foreach (var card in Cards) card.SetPressedState(isPressed);
    }

    /// <param name="onSelected">Null when there is nothing to choose.</param>
    public void Setup(CardTemplate? card, int count, Action? onSelected)
    {
        this.onSelected = onSelected;
        var caseTemplate = casesSystem.GetCaseForCard(card);
        UIUtils.TrySetLoc(nameLabel, caseTemplate?.displayNameLoc);
        GameObjectUtils.SetActiveIfExists(caseElement, caseTemplate != null && onSelected != null);
        if (caseElement && caseTemplate != null) caseElement.Setup(caseTemplate, count);

        // The number of songs left isn't shown for coins and gems, or for cards that give songs from the wishlist.
        var isCounted = onSelected != null && card is { currency: null, GiveLikedSong: false };
        ShowSongsLeft(isCounted ? casesSystem.GetAllUnlockData(caseTemplate) : null);
        UIUtils.TrySetLoc(cardCountLabel, TamberLang.GetTranslator("card-case-selection-num-cards").Bind("numCards", count));
        ShowCardCount(true);

        selectButton.Interactable = onSelected != null;
        if (states)
        {
            states["ShowingSelectionPulse"] = onSelected != null;
            states["Selected"] = false;
            states["NotSelected"] = false;
        }
        hand.Spread(card, count);
    }

    void ShowSongsLeft(CasesSystem.CaseUnlockData? data)
    {
        // Songs that are reserved for another box are counted, too, since the player doesn't own them yet. But if only reserved songs are
        // left, the case can't give any of them.
        var songsLeft = data?.AvailableSongsWithAllocatedRemoved.Count > 0 ? data.AvailableSongs.Count : 0;
        var next = songsLeft == 0 ? data?.FirstLockedSongAvailableForUI : null;
        GameObjectUtils.SetActiveIfExists(songsLeftLabel, data != null && next == null);
        UIUtils.TrySetLoc(songsLeftLabel, TamberLang.GetTranslator("card-songs-left").Bind("count", songsLeft));
        GameObjectUtils.SetActiveIfExists(nextSong, next != null);
        if (nextSong) nextSong.Setup(next);
    }

    public void ShowCardCount(bool show)
    {
        GameObjectUtils.SetActiveIfExists(cardCountLabel, show);
        if (states) states["ShowingCardCount"] = show;
    }

    /// <summary>Hides the case, for dialogs that show it separately.</summary>
    public void HideCase() => GameObjectUtils.SetActiveIfExists(caseElement, false);

    public void SetSelected(bool selected)
    {
        selectButton.Interactable = false;
        if (!states) return;
        states["ShowingSelectionPulse"] = false;
        states["Selected"] = selected;
        states["NotSelected"] = !selected;
    }
}
