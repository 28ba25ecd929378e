using Kestrine.Game.Delivery.Queue;
using Kestrine.Game.UI.Images;
using Kestrine.Game.Widgets.Countdowns;

namespace Kestrine.Screens.Season;

/// <summary>Loads and shows the season's pass with the look that the configuration defines.</summary>
public sealed class Season_PremiumPassElement : UIElement
{
    [Inject] readonly VantorFactory vantorFactory = null!;
    [Inject] readonly UserSeasons userSeasons = null!;
    [Inject] readonly SeasonSettingsTemplate seasonSettings = null!;
    [Inject] readonly VantorAssetAssetLoader assetLoader = null!;

    [Authored] UIRect? container = null;
    [Authored] SeasonHeaderElementState? states = null;
    [Authored] KestrineVantorAssetLoaderProgressElement? downloadProgressElement = null;

    [Authored] TimeLeftElement? timeLeft = null;
    /// <summary>
    /// If set, this element is copied instead of the template that the configuration defines. It still appears only after that template has
    /// been loaded.
    /// </summary>
    [Authored] SeasonElement? overrideSeasonElementPrefab = null;

    ShownAsset<Template>? asset;
    bool hasAudioFocus;

    public SeasonElement? SeasonElement { get; private set; }

    public bool HasSongs => userSeasons.ActiveSeason?.beatmaps.Length > 0;

    /// <summary>Sets whether the pass's songs can be heard. This also works before the pass's look has been loaded.</summary>
    public void SetAudioFocus(bool hasFocus)
    {
        hasAudioFocus = hasFocus;
        if (SeasonElement) SeasonElement.SetAudioFocus(hasFocus);
    }

    public void PauseCarouselBehaviour(bool pause)
    {
        if (SeasonElement) SeasonElement.PauseCarouselBehaviour(pause);
    }

    public void Refresh()
    {
        if (overrideSeasonElementPrefab) overrideSeasonElementPrefab.Object.Active = false;
        if (!container) return;
        asset ??= new(Object, assetLoader, states, Show, downloadProgressElement, AssetLoadingPriority.SEASON_THEME_PRIORITY);
        var visuals = userSeasons.HasActiveSeason ? seasonSettings.premiumPassVisualsPrefab : null;
        asset.Load(visuals, () =>
        {
            if (visuals != null && !SeasonElement) asset.Reject();
        });
        if (SeasonElement) SeasonElement.TryRefresh();
        if (timeLeft && userSeasons.ActiveSeason is { } season)
            timeLeft.Show(season.endTime, "shop-ends-in", seasonSettings.nearEndTimerWarning);
    }

    void Show(Template? template)
    {
        if (SeasonElement) SeasonElement.Object.Destroy();
        if (!template)
        {
            SeasonElement = null;
            return;
        }
        var original = overrideSeasonElementPrefab ? overrideSeasonElementPrefab.Object : template.Original;
        SeasonElement = vantorFactory.InstantiateFromPrefab<SeasonElement>(original, container!.Object);
        if (!SeasonElement) return;
        SeasonElement.Object.Active = true;
        SeasonElement.Rect.Fill();
        SeasonElement.TryRefresh();
        if (hasAudioFocus) SeasonElement.SetAudioFocus(true);
    }

    public void CleanupLoadedAsset() => asset?.Release();
}
