namespace Kestrine.Screens.Boxes;

/// <summary>Cards of one kind, held like a hand of them: one option of a box.</summary>
public sealed class CardCaseSelectionVisualsElement : UIElement
{
    [Inject] readonly CasesSystem casesSystem = null!;

    [Authored] CardsFanElement hand = null!;
    [Authored] TamberText cardCountLabel = null!;
    [Authored] TamberText nameLabel = null!;
    [Authored] UIButton selectButton = null!;
    [Authored] FlowMultiToggle states = null!;
    /// <summary>Only where there is a choice: afterwards the cards fly into a larger one.</summary>
    [Authored] CaseOpeningSequenceCaseElement caseElement = null!;

    public IReadOnlyList<CardElement> Cards => hand.Cards;

    /// <param name="onSelected">Null when there is nothing to choose.</param>
    public void Setup(CardTemplate? card, int count, Action? onSelected)
    {
        var caseTemplate = casesSystem.GetCaseForCard(card);
        nameLabel.SetLoc(caseTemplate?.displayNameLoc);
        caseElement.Object.Active = caseTemplate != null && onSelected != null;
        if (caseTemplate != null) caseElement.Setup(caseTemplate, count);
        cardCountLabel.SetLoc(TamberLang.GetTranslator("card-case-selection-num-cards").Bind("numCards", count));
        selectButton.Interactable = onSelected != null;
        states["Choice"] = onSelected != null;
        if (onSelected != null) selectButton.AddListener(onSelected);
        hand.Setup(card, count);
    }

    public void ShowCardCount(bool show) => cardCountLabel.Object.Active = show;
    /// <summary>For places that show a larger one.</summary>
    public void HideCase() => caseElement.Object.Active = false;

    public void SetSelected(bool selected)
    {
        selectButton.Interactable = false;
        states["Choice"] = false;
        states["Selected"] = selected;
        states["NotSelected"] = !selected;
    }
}
