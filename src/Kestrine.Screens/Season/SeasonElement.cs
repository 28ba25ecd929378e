using Kestrine.Game.UI.Images;
using Kestrine.Game.Widgets.Countdowns;

namespace Kestrine.Screens.Season;

/// <summary>The season's picture, its name, and how long it still runs.</summary>
public sealed class SeasonElement : UIElement
{
    [Inject] readonly UserSeasons userSeasons = null!;
    [Inject] readonly SeasonSettingsTemplate seasonSettings = null!;

    [Authored] TamberFlowImage? streamablePanelMotifImage = null;
    [Authored] TamberText? seasonNameTxt = null;
    [Authored] TimeLeftElement? timeLeft = null;

    public void Refresh()
    {
        var season = userSeasons.ActiveSeason;
        UIUtils.TrySetLoc(seasonNameTxt, season?.nameLoc);
        if (streamablePanelMotifImage && season?.panelMotifImage is { } picture) streamablePanelMotifImage.LoadImage(new() { id = picture.id, name = picture.id });
        if (timeLeft) timeLeft.Show(season?.endTime, "shop-ends-in", seasonSettings.nearEndTimerWarning);
    }
}
