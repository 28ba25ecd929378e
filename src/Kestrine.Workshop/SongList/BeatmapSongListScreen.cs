using System.Collections;
using Kestrine.Game.Sound;
using Kestrine.Game.Start;
using Kestrine.Game.UI.Looks;
using Kestrine.Rules.Authoring;
using Kestrine.Screens.Play;
using Kestrine.Workshop.Bots;
using Kestrine.Workshop.ChartLink;
using Vantor.Animation;

namespace Kestrine.Workshop.SongList;

/// <summary>The effect of a tap on a song: it plays the song, selects it for a film, or does nothing while boxes are filmed.</summary>
public enum BeatmapSongListType { Beatmap, MarketingAutoRun, MarketingGacha }

/// <summary>
/// Lists all charts of all songs, with tools for chart authors and for making videos of the game. The list plays the music of one song, and
/// the screen takes that song's colours.
/// </summary>
public sealed class BeatmapSongListScreen : UIAnimationScreen, IBackButtonHandler
{
    const float LightChange = 0.5f;

    [Inject] readonly Signal<GotoRhythmGame_Event> gotoRhythmGame = null!;
    [Inject] readonly Signal<RestartEvent> restart = null!;
    [Inject] readonly BeatmapSongListSearch search = null!;
    [Inject] readonly FindBeatmapFromTrackName findBeatmapFromTrackName = null!;
    [Inject] readonly PlaySetups playSetups = null!;
    [Inject] readonly UserBeatmaps userBeatmaps = null!;
    [Inject] readonly SongConfig songConfig = null!;
    [Inject] readonly DeviceSettings deviceSettings = null!;
    [Inject(Optional = true)] readonly MusicPlayer? musicPlayer = null;
    [Inject(Optional = true)] readonly AppMusicSelector? appMusicSelector = null;
    [Inject(Optional = true)] readonly Signal<ManualCalibrationRestartSongEvent>? calibrationEnded = null;

    [Authored] BeatmapSongListScreenSongListElement songList = null!;
    [Authored] TamberTextInputField searchField = null!;
    [Authored] SceneObject nothingFound = null!;
    [Authored] Graphic lightTop = null!;
    [Authored] Graphic lightBottom = null!;
    [Authored] SceneObject beatmappingTools = null!;
    [Authored] UIButton songFilterButton = null!;
    [Authored] TamberText songFilterText = null!;
    [Authored] UIButton restartButton = null!;
    /// <summary>Switches between plays with debug information for chart authors, and plays without it for videos.</summary>
    [Authored] UIButton recordButton = null!;
    [Authored] TamberText recordText = null!;
    /// <summary>Switches between plays that fill the device's screen and plays in the shape of most phones.</summary>
    [Authored] UIButton aspectRatioButton = null!;
    [Authored] TamberText aspectRatioText = null!;
    [Authored] TamberText ipAddressText = null!;
    [Authored] SceneObject beatmappingTitle = null!;
    [Authored] SceneObject marketingTitle = null!;
    [Authored] SceneObject marketingTools = null!;
    [Authored] UIButton marketingStartButton = null!;
    [Authored] UIButton langButton = null!;
    [Authored] TamberText marketingSongCount = null!;
    [Authored] TamberText selectedLanguages = null!;

    /// <summary>The charts that are selected for videos, in the order in which they will be played.</summary>
    readonly List<BeatmapVariant> marketingTemplates = [];
    IReadOnlyList<LanguageConfig> langConfigs = [];
    BeatmapSongListType beatmapSongListType;
    bool allTracks = true;
    BeatmapVariant? heard;

    protected override void OnCreated()
    {
        searchField.Changed += SearchTextEntered;
        songFilterButton.AddListener(SongFilterPressed);
        recordButton.AddListener(RecordPressed);
        aspectRatioButton.AddListener(AspectRatioPressed);
        restartButton.AddListener(Restart);
        marketingStartButton.AddListener(MarketingStart);
        langButton.AddListener(LangPressed);
        calibrationEnded?.Add(_ => TakeBackMusic(), this);
    }

    /// <summary>Fills the list, in which each chart has the player's current score. Called each time before the screen is shown.</summary>
    public void Setup(BeatmapSongListType beatmapSongListType)
    {
        this.beatmapSongListType = beatmapSongListType;
        var isForFilms = beatmapSongListType != BeatmapSongListType.Beatmap;
        beatmappingTools.Active = !isForFilms;
        beatmappingTitle.Active = !isForFilms;
        marketingTools.Active = isForFilms;
        marketingTitle.Active = isForFilms;
        ShowSwitches();
        SetMarketingLabels();
        coroutineRunner.StartCoroutine(ShowAddress());
        // Some song is always heard: the previous one goes on, or the first one in the list plays its preview.
        heard = search.SongsToPlay.FirstOrDefault(variant => variant == heard)
            ?? search.SongsToPlay.FirstOrDefault(variant => variant.Song is { } song && musicPlayer?.IsMusicPlaying(song) == true)
            ?? search.SongsToPlay.FirstOrDefault();
        SearchTextEntered(searchField.Text);
        TakeBackMusic();
        UpdateForNewSong(heard?.Song, 0);
    }

    /// <summary>Shows the address at which the audio workstation can connect to this game.</summary>
    IEnumerator ShowAddress()
    {
        var address = ReaperService.IsOpenToNetwork ? Task.Run(ReaperConnectionAddress.GetIP4Address) : Task.FromResult("127.0.0.1");
        while (!address.IsCompleted) yield return null;
        if (this) ipAddressText.SetLocalisedText($"{address.Result}:{ReaperService.DefaultPort}");
    }

    void AspectRatioPressed() => Flip(deviceSettings.Developer.DebugSettings_BeatmapDeviceAspectRatio);

    /// <summary>
    /// Switches between plays with debug information and plays for videos. Restarts the game, since the frame rate monitor reads this
    /// setting only at the start.
    /// </summary>
    void RecordPressed()
    {
        Flip(deviceSettings.Developer.DebugSettings_BeatmapDeviceRecord);
        Restart();
    }

    void Restart() => restart.Dispatch(default);

    void Flip(PlayerPrefKeyItem<bool> setting)
    {
        setting.Value = !setting.Value;
        ShowSwitches();
    }

    void ShowSwitches()
    {
        var settings = deviceSettings.Developer;
        recordText.SetLocalisedText(settings.DebugSettings_BeatmapDeviceRecord.Value ? "Video" : "Debug");
        aspectRatioText.SetLocalisedText(settings.DebugSettings_BeatmapDeviceAspectRatio.Value ? "Device" : "9:16");
    }

    public override void Enter(Action? onTransitionComplete = null)
    {
        eventBus.Fire(new MainMenuControllerStateChangedEvent(MainMenuState.PlaySong));
        base.Enter(onTransitionComplete);
    }

    public void PopulateSongs(IEnumerable<BeatmapVariant> variants)
    {
        songList.Setup([.. variants.Select(variant => new BeatmapSongListScreenSongListData(variant)
        {
            Reached = userBeatmaps.Songs.Find(owned => owned.template.GetBeatmapVariant()?.id == variant.id), Selected = IsMarked(variant),
            OnSongMenuItemSelected = OnSongMenuItemSelected, OnSongMenuItemPreviewSelected = OnSongMenuItemPreviewSelected,
        })]);
        songList.SetDirty();
    }

    bool IsMarked(BeatmapVariant variant) =>
        beatmapSongListType == BeatmapSongListType.Beatmap ? variant == heard : marketingTemplates.Contains(variant);

    void SearchTextEntered(string text)
    {
        var found = search.FindSongsContainingText(text, checkIdLabel: true);
        nothingFound.Active = found.Length == 0;
        PopulateSongs(found);
    }

    /// <summary>Switches between all charts and finished ones. The button names the list that the next press shows.</summary>
    void SongFilterPressed()
    {
        songFilterText.SetLocalisedText(allTracks ? "All Songs" : "Ready to Integrate");
        allTracks = !allTracks;
        search.SongsToPlay = BeatmapSongListSearch.CreateSafeList(allTracks
            ? BeatmappingContentUtils.GetAllWIPBeatmapVariants(songConfig, gameConfig!)
            : BeatmappingContentUtils.GetAllBeatmapperCompletedVariants(songConfig));
        searchField.ClearText();
        PopulateSongs(search.SongsToPlay);
    }

    void OnSongMenuItemSelected(BeatmapSongListScreenSongElement element)
    {
        if (!CanClose() || element.BeatmapVariant is not { } variant) return;
        if (beatmapSongListType == BeatmapSongListType.MarketingGacha) return;
        if (beatmapSongListType == BeatmapSongListType.MarketingAutoRun)
        {
            if (!marketingTemplates.Remove(variant)) marketingTemplates.Add(variant);
            MarkRows();
            SetMarketingLabels();
            return;
        }

        if (findBeatmapFromTrackName.GetBeatmap(variant.idLabel) is not { } beatmap) return;
        heard = variant;
        var setup = playSetups.Create(beatmap, isTrial: true);
        // While an audio workstation is connected, each play shows the chart that is written there.
        setup.IsBeingWritten = ReaperGameLink.Instance?.ReaperState == ReaperServiceState.StateType.Connected;
        gotoRhythmGame.Dispatch(new(setup));
    }

    void OnSongMenuItemPreviewSelected(BeatmapSongListScreenSongElement element)
    {
        heard = element.BeatmapVariant;
        MarkRows();
        PlayHeardSong();
        UpdateForNewSong(heard?.Song, LightChange);
    }

    void MarkRows()
    {
        foreach (var row in songList.Configs) row.Selected = IsMarked(row.Variant);
        songList.RefreshActiveElements();
    }

    // Songs for videos

    void SetMarketingLabels()
    {
        marketingSongCount.SetLocalisedText($"Songs Selected: {marketingTemplates.Count}");
        selectedLanguages.SetLocalisedText(string.Join(", ", langConfigs.Select(static language => language.id)));
        marketingStartButton.Interactable = marketingTemplates.Count > 0;
    }

    void LangPressed() => screenManager!.RequestDialog<MarketingLanguageSelectDialog>(dialog =>
    {
        void LangClosed(UIDialog _)
        {
            dialog.OnDialogClose -= LangClosed;
            langConfigs = [.. dialog.SelectedLanguages];
            SetMarketingLabels();
        }
        dialog.OnDialogClose += LangClosed;
    });

    void MarketingStart()
    {
        MarketingSongsAutoRunner bot = new(
            [.. marketingTemplates.Select(variant => findBeatmapFromTrackName.GetBeatmapFromVariant(variant).id)],
            [.. langConfigs.Select(static language => language.transifexId)]);
        BotsFeature.Film(bot, bot.Start);
    }

    void PlayHeardSong()
    {
        if (heard?.Song is { } song) appMusicSelector?.SelectMusic(song);
        else appMusicSelector?.StopMusic();
    }

    /// <summary>Resumes the list's song after a play or the calibration. If that song is still playing, it isn't restarted.</summary>
    void TakeBackMusic()
    {
        if (heard?.Song is { } song && musicPlayer?.IsMusicPlaying(song) == true) appMusicSelector?.SetSongFromFtue(song);
        else appMusicSelector?.MarkMusicAsStopped();
        PlayHeardSong();
    }

    /// <summary>Gives the screen the colours of the song whose music is playing.</summary>
    void UpdateForNewSong(SongTemplate? song, float duration)
    {
        Tweens.KillAll(this);
        Tweens.To(() => lightTop.Color, colour => lightTop.Color = colour, song.GetBaseColor(), duration).SetOwner(this);
        Tweens.To(() => lightBottom.Color, colour => lightBottom.Color = colour, song.GetDarkColor(), duration).SetOwner(this);
    }

    /// <summary>This is the first screen, so the back button asks whether to quit the game.</summary>
    public bool OnBackButton()
    {
        BackButton?.QuitScreen();
        return true;
    }
}
