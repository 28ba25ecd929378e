/*
 * Writes the most common price tier and one line per recent purchase into a single text. The
 * button reads the same profile object again and reports the number of purchases.
 */
using Kestrine.Rules.Checks;

namespace Kestrine.Workshop.Overlay;

/// <summary>Shows what the player bought lately for money, and the price they pay most often.</summary>
public sealed class QAOverlayIAPElement : QAOverlayElement
{
    [Inject] readonly MyProfileTO profileTO = null!;

    TamberText purchases = null!;

    protected override void Setup(ToolList controls)
    {
        purchases = controls.Status();
        controls.Button("Look again", () =>
        {
            Refresh();
            cheats.Say($"Purchases: {profileTO.recentIAPs.Count}");
        });
    }

    /// <summary>
    /// Purchases are formatted invariantly, so a price of 4.99 keeps its point in any language.
    /// </summary>
    protected override void Refresh() => purchases.SetLocalisedText(string.Join('\n', [
        $"Most common price tier: {RequireModeSpendHandle.CalculateMode(profileTO.recentIAPs)}",
        .. profileTO.recentIAPs.Select(static product => FormattableString.Invariant($"{product.productId} - {product.usdTierPrice}"))]));
}
