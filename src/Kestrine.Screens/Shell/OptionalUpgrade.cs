using System.Collections;
using Kestrine.Screens.Menu;

namespace Kestrine.Screens.Shell;

/// <summary>The server knows a newer version of the game; this one still does.</summary>
/// <param name="container">Has a connection only where the player lives on a server.</param>
public sealed class OptionalUpgrade(
    DiContainer container, ErrorHandling errorHandling, Signal<ShowPopupWithButtonsEvent> popups) : IHomePopup
{
    const int Code = ErrorCodes.OptionalUpgradeAvailable;

    public HomePopupOrder Order => HomePopupOrder.OptionalUpgrade;

    /// <summary>Only where the configuration has a popup for it.</summary>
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
