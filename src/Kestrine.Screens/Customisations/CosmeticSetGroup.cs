namespace Kestrine.Screens.Customisations;

/// <summary>A set of cosmetic items below its title.</summary>
public sealed class CosmeticSetGroup : UIElement
{
    [Inject] readonly VantorFactory vantorFactory = null!;

    [Authored] TamberText? titleLbl = null;
    [Authored] Template? elementPrefab = null;
    [Authored] SceneObject items = null!;

    public void SetTitle(Translation? title) => UIUtils.TrySetLoc(titleLbl, title);

    public CosmeticElement? AddElement() =>
        elementPrefab ? vantorFactory.InstantiateFromPrefab<CosmeticElement>(elementPrefab.Original, items) : null;
}
