using System.Collections;
using Kestrine.Screens.Menu;

namespace Kestrine.Screens.Shell;

/// <summary>Tells the player that there is a newer version of the game, although the server still accepts this one.</summary>
/// <param name="container">Contains a connection only if the player's profile is on a server.</param>
public sealed class OptionalUpgrade(
    DiContainer container, ErrorHandling errorHandling, Signal<ShowPopupWithButtonsEvent> popups) : IHomePopup
{
    const int Code = ErrorCodes.OptionalUpgradeAvailable;

    public HomePopupOrder Order => HomePopupOrder.OptionalUpgrade;

    /// <summary>
    /// Tells the player that there is a newer version. Returns null if there is none, or if the configuration has no popup for it.
    /// </summary>
    public IEnumerator? TryShow() => container.Resolve<CommsBootstrap>()?.GetOptionalUpgradeToDisplayAndClear() == true
        && errorHandling.FindPopupForError(Code)?.Popup?.PrefabAsset is { } template ? Show(template) : null;

    IEnumerator Show(VantorAsset template)
    {
        popups.Dispatch(new()
        {
            PrefabAsset = template,
            TitleLoc = ErrorHandling.GetTitle(Code), DescriptionLoc = ErrorHandling.GetDescription(Code),
            ButtonALoc = TamberLang.GetTranslator("button-ok"), DisableBlurBackground = true, DisableBackButton = true,
        });
        yield return null;
    }
}
