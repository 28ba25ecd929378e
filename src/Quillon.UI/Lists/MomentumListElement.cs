/*
 * Builds 50 rows and 50 gaps from two templates once, at creation, and exposes them through
 * read-only lists, while each gap's height stays adjustable through its layout element.
 */
namespace Quillon.UI.Lists;

/// <summary>Fills a list with rows and gaps, to test how it scrolls.</summary>
public sealed class MomentumListElement : Component
{
    public const int NumTestElements = 50;

    [Authored] MomentumListItemElement elementPrefab = null!;
    [Authored] MomentumListGapElement gapPrefab = null!;
    [Authored] MomentumListScrollRect scrollRect = null!;

    /// <summary>
    /// The entries of both arrays are null until OnCreated has run.
    /// </summary>
    readonly MomentumListItemElement[] elements = new MomentumListItemElement[NumTestElements];
    readonly MomentumListGapElement[] gaps = new MomentumListGapElement[NumTestElements];

    public IReadOnlyList<MomentumListItemElement> Elements => elements;
    public IReadOnlyList<MomentumListGapElement> Gaps => gaps;
    public MomentumListScrollRect ScrollRect => scrollRect;

    protected override void OnCreated()
    {
        for (var i = 0; i < NumTestElements; i++)
        {
            // Rows and gaps are copied in turn: row 0, gap 0, row 1, gap 1.
            elements[i] = Copy(elementPrefab);
            gaps[i] = Copy(gapPrefab);
        }
        // The templates are hidden only after the loop, so they are copied in their authored
        // active state.
        gapPrefab.Object.Active = false;
        elementPrefab.Object.Active = false;
    }

    /// <summary>
    /// The copy becomes a sibling of its template, which therefore needs a parent.
    /// </summary>
    static T Copy<T>(T original) where T : Component => original.Object.Instantiate(original.Object.Parent!).Get<T>()!;
}

/// <summary>A row of a <see cref="MomentumListElement"/>.</summary>
public sealed class MomentumListItemElement : Component;

/// <summary>A gap between two rows of a <see cref="MomentumListElement"/>.</summary>
public sealed class MomentumListGapElement : Component
{
    [Authored] LayoutElement layoutElement = null!;

    /// <summary>
    /// Setting 50 on a preferred size of (300, 20) gives (300, 50).
    /// </summary>
    public float Height { get => layoutElement.Preferred.Y; set => layoutElement.Preferred = new(layoutElement.Preferred.X, value); }
}
