using Kestrine.Screens.Shop;

namespace Kestrine.Screens.Customisations;

/// <summary>Says where something to wear can be had, and leads there when the shop has it.</summary>
public sealed class CosmeticSourceElement : UIElement
{
    [Inject] readonly CosmeticSources cosmeticSources = null!;
    [Inject] readonly ShopScreenController shopScreenController = null!;

    [Authored] TamberText text = null!;
    [Authored] UIButton shopButton = null!;

    IShopItem? offer;

    public UIButton ShopButton => shopButton;

    [Inject]
    void Listen() => shopButton.AddListener(() =>
    {
        if (offer != null) shopScreenController.Show(offer);
    });

    /// <param name="otherwise">For what comes from nowhere in particular.</param>
    /// <param name="canLeave">The player has nothing else to finish here.</param>
    public void Setup(TesselItem cosmetic, string? otherwise, bool canLeave)
    {
        offer = canLeave ? cosmeticSources.FindOffer(cosmetic) : null;
        shopButton.Object.Active = offer != null;
        text.SetLocalisedText(cosmeticSources.Describe(cosmetic) ?? otherwise);
    }
}
