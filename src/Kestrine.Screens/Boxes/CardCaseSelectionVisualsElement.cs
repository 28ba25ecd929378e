using System.Numerics;

namespace Kestrine.Screens.Boxes;

/// <summary>Cards of one kind, held like a hand of them: one option of a box.</summary>
public sealed class CardCaseSelectionVisualsElement : UIElement
{
    [Inject] readonly VantorFactory vantorFactory = null!;
    [Inject] readonly CasesSystem casesSystem = null!;

    [Authored] CardElement cardPrefab = null!;
    [Authored] TamberText cardCountLabel = null!;
    [Authored] TamberText nameLabel = null!;
    [Authored] UIButton selectButton = null!;
    [Authored] FlowMultiToggle states = null!;
    /// <summary>More cards than that are only counted.</summary>
    [Authored] int maxCards = 5;
    [Authored] float degreesBetweenCards = 9;

    readonly List<CardElement> cards = [];

    public IReadOnlyList<CardElement> Cards => cards;

    /// <param name="onSelected">Null when there is nothing to choose.</param>
    public void Setup(CardTemplate? card, int count, Action? onSelected)
    {
        nameLabel.SetLoc(casesSystem.GetCaseForCard(card)?.displayNameLoc);
        cardCountLabel.SetLoc(TamberLang.GetTranslator("card-case-selection-num-cards").Bind("numCards", count));
        selectButton.Interactable = onSelected != null;
        states["Choice"] = onSelected != null;
        if (onSelected != null) selectButton.AddListener(onSelected);
        var shown = Math.Clamp(count, 1, maxCards);
        for (var i = 0; i < shown; i++)
        {
            var element = vantorFactory.InstantiateFromPrefab(cardPrefab, cardPrefab.Object.Parent)!;
            element.Setup(card);
            element.Object.LocalAngles = new Vector3(0, 0, ((shown - 1) / 2f - i) * degreesBetweenCards);
            cards.Add(element);
        }
        cardPrefab.Object.Active = false;
    }

    public void SetSelected(bool selected)
    {
        selectButton.Interactable = false;
        states["Choice"] = false;
        states["Selected"] = selected;
        states["NotSelected"] = !selected;
    }
}
