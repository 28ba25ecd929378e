using System.Collections;
using Kestrine.Game.UI.Images;
using Kestrine.Game.Widgets.Cosmetics;
using Kestrine.Game.Widgets.Countdowns;
using Kestrine.Game.Widgets.Players;
using Kestrine.Screens.SongCarousels;

namespace Kestrine.Screens.Season;

/// <summary>Shows the season: its picture and name, the remaining time, and its best rewards. Templates can omit any of these.</summary>
public sealed class SeasonElement : UIElement
{
    [Inject] readonly UserSeasons userSeasons = null!;
    [Inject] readonly UserBeatmaps userBeatmaps = null!;
    [Inject] readonly UserEmojis userEmojis = null!;
    [Inject] readonly UserCallingCards userCallingCards = null!;
    [Inject] readonly SeasonSettingsTemplate seasonSettings = null!;
    [Inject] readonly SeasonsFrontEnd seasonsFrontEnd = null!;
    [Inject] readonly ScreenManager screenManager = null!;
    [Inject] readonly ICoroutineRunner coroutineRunner = null!;

    /// <summary>Has the states "inactive", "active", "locked", "premiumActive" and "maxLevel".</summary>
    [Authored] FlowMultiToggle? state = null;
    [Authored] Season_HeaderFiller? headerFiller = null;
    [Authored] StreamableImageUI? streamablePanelMotifImage = null;
    [Authored] TamberText? seasonNameTxt = null, seasonSubtitleTxt = null, rewardsDescriptionLabel = null;
    [Authored] TimeLeftElement? timeLeft = null;
    /// <summary>A carousel of the season's songs.</summary>
    [Authored] SongCarouselView? songCarousel = null;
    [Authored] TamberText? songsCollected = null;
    [Authored] EmojiElement[] emojiElements = [];
    [Authored] CallingCardElement[] callingCardElements = [];

    BeatmapTemplate[] shownBeatmaps = [];
    (int State, int Songs)? lastState;

    /// <summary>The element's own carousel. If it has none, the carousel in its header.</summary>
    public SongCarouselView? SongCarousel => songCarousel ? songCarousel
        : headerFiller ? headerFiller.SongCarousel
        : null;

    /// <summary>Called instead of opening the default dialog with the season's songs. Null to open that dialog.</summary>
    public Action? SeasonBoxButtonClickCallback { get; set; }

    public static string GetLocalisedName(LiveOpsSeasonTemplate? season) =>
        season?.nameLoc is { } name ? Lang.Tran(name) ?? "" : season?.name ?? "";

    /// <summary>Refreshes the element if anything has changed. Returns whether it was refreshed.</summary>
    public bool TryRefresh()
    {
        if (lastState == GetState()) return false;
        Refresh();
        return true;
    }

    public void Refresh()
    {
        lastState = GetState();
        var season = userSeasons.ActiveSeason;
        ShowState(season);
        if (season == null) return;
        if (seasonNameTxt && season.nameLoc is { } name) seasonNameTxt.SetLoc(name);
        else if (seasonNameTxt) seasonNameTxt.SetLocalisedText(season.name);
        GameObjectUtils.SetActiveIfExists(seasonSubtitleTxt ? seasonSubtitleTxt.Object : null, season.seasonNumber > 0);
        UIUtils.TrySetLoc(seasonSubtitleTxt, TamberLang.GetTranslator("season-number").Bind("seasonNum", season.seasonNumber));
        UIUtils.TrySetLoc(rewardsDescriptionLabel, seasonsFrontEnd.CreatePassTranslator());
        if (streamablePanelMotifImage) streamablePanelMotifImage.Load(season.panelMotifImage);
        if (headerFiller) headerFiller.Setup(season, OnSeasonBoxButtonClicked);
        ShowSongs(season);
        ShowThingsToWear();
        if (timeLeft) timeLeft.Show(season.endTime, "shop-ends-in", seasonSettings.nearEndTimerWarning);
    }

    /// <summary>
    /// Returns a value that changes whenever the element has to be refreshed. It includes the number of owned songs, since the player can
    /// also get the season's songs elsewhere.
    /// </summary>
    (int State, int Songs) GetState() =>
        (userSeasons.GetUIStateHash(), userSeasons.ActiveSeason?.beatmaps.Count(userBeatmaps.IsOwned) ?? 0);

    void ShowState(LiveOpsSeasonTemplate? season)
    {
        if (!state) return;
        var isLocked = season == null && !userSeasons.IsRequirementsMet();
        state["locked"] = isLocked;
        state["inactive"] = season == null && !isLocked;
        state["active"] = season != null;
        state["premiumActive"] = userSeasons.PremiumPassActive;
        state["maxLevel"] = userSeasons.ReachedEndLevel();
    }

    void ShowSongs(LiveOpsSeasonTemplate season)
    {
        if (songsCollected)
            songsCollected.SetLoc(TamberLang.GetTranslator("season-songs-collected")
                .Bind("collected", lastState!.Value.Songs).Bind("total", season.beatmaps.Length));
        if (!songCarousel) return;
        // If there is no label for the number of collected songs, only the missing songs are shown.
        var beatmaps = songsCollected ? season.beatmaps : [.. season.beatmaps.Where(beatmap => !userBeatmaps.IsOwned(beatmap))];
        songCarousel.Object.Active = beatmaps.Length > 0;
        // If the songs haven't changed, the carousel isn't restarted.
        if (beatmaps.Length > 0 && !beatmaps.SequenceEqual(shownBeatmaps)) songCarousel.Setup(beatmaps);
        shownBeatmaps = beatmaps;
    }

    void ShowThingsToWear()
    {
        // Only cosmetics that the player doesn't have yet are shown.
        var emojis = userSeasons.SeasonRewards.emojisRewarded.FindAll(emoji => !userEmojis.IsEmojiUnlocked(emoji));
        var cards = userSeasons.SeasonRewards.callingCardsRewarded.FindAll(card => !userCallingCards.IsCallingCardUnlocked(card));
        for (var i = 0; i < emojiElements.Length; i++)
        {
            emojiElements[i].Object.Active = i < emojis.Count;
            if (i < emojis.Count) emojiElements[i].Setup(emojis[i]);
        }
        for (var i = 0; i < callingCardElements.Length; i++)
        {
            callingCardElements[i].Object.Active = i < cards.Count;
            if (i < cards.Count) callingCardElements[i].Setup(cards[i]);
        }
    }

    /// <summary>Releases the header's picture. The next refresh updates all parts of the element.</summary>
    public void Cleanup()
    {
        lastState = null;
        shownBeatmaps = [];
        if (headerFiller) headerFiller.CleanupLoadedAsset();
    }

    public void SetAudioFocus(bool hasFocus)
    {
        ToggleCarouselAudio(false);
        if (SongCarousel is { } carousel && carousel) carousel.SetAudioFocus(hasFocus);
    }

    public void ToggleCarouselAudio(bool previewActiveSong)
    {
        if (songCarousel) songCarousel.PreviewActiveSongs = previewActiveSong;
        if (headerFiller) headerFiller.ToggleSongCarouselAudio(previewActiveSong);
    }

    public void OnSeasonBoxButtonClicked()
    {
        if (SeasonBoxButtonClickCallback is { } open) open();
        else coroutineRunner.StartCoroutine(ShowSeasonBox());
    }

    /// <summary>
    /// Shows the season's songs in a dialog. The carousel pauses meanwhile, since the player chooses in the dialog what is played.
    /// </summary>
    IEnumerator ShowSeasonBox()
    {
        PauseCarouselBehaviour(true);
        yield return screenManager.ShowDialog<SeasonBoxDetailsDialog>();
        if (this) PauseCarouselBehaviour(false);
    }

    /// <summary>Pauses the carousel while other music is played, or resumes it.</summary>
    public void PauseCarouselBehaviour(bool pause)
    {
        if (songCarousel) songCarousel.PauseBehaviour(pause);
        if (headerFiller) headerFiller.PauseSongCarouselBehaviour(pause);
    }
}
