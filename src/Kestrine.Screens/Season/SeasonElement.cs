using Kestrine.Game.UI.Images;

namespace Kestrine.Screens.Season;

/// <summary>The season's picture, its name, and how long it still runs.</summary>
public sealed class SeasonElement : UIElement
{
    [Inject] readonly UserSeasons userSeasons = null!;
    [Inject] readonly SeasonSettingsTemplate seasonSettings = null!;

    [Authored] TamberFlowImage? streamablePanelMotifImage = null;
    [Authored] TamberText? seasonNameTxt = null, timeLeft = null;
    [Authored] Color endingSoonColour = Color.White;

    LiveOpsSeasonTemplate? season;
    TimeSpan? shownTime;
    Color usualColour;

    protected override void OnCreated() => usualColour = timeLeft ? timeLeft.Color : default;

    public void Refresh()
    {
        season = userSeasons.ActiveSeason;
        UIUtils.TrySetLoc(seasonNameTxt, season?.nameLoc);
        if (streamablePanelMotifImage && season?.panelMotifImage is { } picture) streamablePanelMotifImage.LoadImage(new() { id = picture.id, name = picture.id });
        shownTime = null;
        ShowTimeLeft();
    }

    protected override void OnUpdate() => ShowTimeLeft();

    void ShowTimeLeft()
    {
        if (!timeLeft || season == null) return;
        var left = TimeSpan.FromSeconds(Math.Max(0, Math.Ceiling((season.endTime - userSeasons.ExecutionTimestampWithOffset).TotalSeconds)));
        if (left == shownTime) return;
        shownTime = left;
        timeLeft.SetLoc(TamberLang.GetTranslator("shop-ends-in").Bind("time", left));
        timeLeft.Color = left < seasonSettings.nearEndTimerWarning ? endingSoonColour : usualColour;
    }
}
