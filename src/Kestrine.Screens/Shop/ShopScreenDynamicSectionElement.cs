namespace Kestrine.Screens.Shop;

/// <summary>Offers below a title: the wide ones below each other, then the others two abreast.</summary>
public sealed class ShopScreenDynamicSectionElement : UIElement
{
    [Authored] TamberText sectionTitle = null!;
    [Authored] UIRect wideItems = null!, items = null!;

    public void Setup(ShopItemCollectionInfo info)
    {
        sectionTitle.SetLoc(info.DisplayTitleLoc);
        sectionTitle.Object.Active = info.DisplayTitleLoc != null;
        wideItems.Object.Active = items.Object.Active = false;
    }

    public void Add(ShopItemElement element)
    {
        var row = element.IsWide ? wideItems : items;
        row.Object.Active = true;
        element.Object.SetParent(row.Object, keepWorldPlacement: false);
    }
}
