/*
 * Keeps track of one selected song and starts its music once the audio is available. SelectMusic
 * plays a downloaded song at once; otherwise it registers for updates, and SongAudioLoadUpdate
 * starts the song later. Menu changes can stop the music and remember the song in silenced, which
 * a later tab resumes. Each assignment of SongTemplate clears silenced, so the order of those two
 * assignments matters.
 */
namespace Kestrine.Game.Sound;

public enum SelectMusicResponse { AlreadyRequestedOrPlaying = 0, DownloadedPlayingNow = 1, DownloadPending = 2 }

/// <summary>Plays the music of the song that is selected in the menus, as soon as its audio is on the device.</summary>
public sealed class AppMusicSelector : iSongAudioDownloadListener, iPlayerPrefChangedListener<bool>, IDiDestroyedHandler
{
    const string Channel = "SongAssets";

    readonly SongAssetLoader songAssetLoader;
    readonly MusicPlayer musicPlayer;
    readonly QuillAudio quillAudio;
    readonly ConfigHandle<GameConfig> gameConfigHandle;
    readonly DeviceSettings deviceSettings;
    readonly Signal<KestrineAudioStateMenuSubFlowChangedEvent> menuSubStateChanged;
    SongTemplate? songTemplatePlaying;
    /// <summary>The song whose music the events tab has stopped. Null after another song was selected.</summary>
    SongTemplate? silenced;
    bool simulateSongNotDownloaded;

    public AppMusicSelector(
        SongAssetLoader songAssetLoader, MusicPlayer musicPlayer, QuillAudio quillAudio, ConfigHandle<GameConfig> gameConfigHandle,
        DeviceSettings deviceSettings, Signal<KestrineAudioStateMenuSubFlowChangedEvent> menuSubStateChanged)
    {
        this.songAssetLoader = songAssetLoader;
        this.musicPlayer = musicPlayer;
        this.quillAudio = quillAudio;
        this.gameConfigHandle = gameConfigHandle;
        this.deviceSettings = deviceSettings;
        this.menuSubStateChanged = menuSubStateChanged;
        // Asks for a first call with the current value, so that simulateSongNotDownloaded is set
        // before a song can be selected. Nothing is selected yet, so that call plays nothing.
        deviceSettings.Developer.DebugSettings_PretendSongNotDownloaded.AddListener(this, fireImmediately: true);
        menuSubStateChanged.Add(OnMenuSubStateChanged);
    }

    /// <summary>The selected song.</summary>
    public SongTemplate? SongTemplate
    {
        get;
        private set
        {
            field = value;
            silenced = null;
        }
    }

    public void OnDiDestroyed()
    {
        // Undoes both registrations of the constructor, which would otherwise keep calling this
        // object.
        deviceSettings.Developer.DebugSettings_PretendSongNotDownloaded.RemoveListener(this);
        menuSubStateChanged.Remove(OnMenuSubStateChanged);
    }

    public SelectMusicResponse SelectMusic(SongTemplate? song)
    {
        // Compares ids, so another instance of the same song counts as selected. Null never
        // matches and goes on to clear the selection.
        if (song != null && song.id == SongTemplate?.id) return SelectMusicResponse.AlreadyRequestedOrPlaying;

        // Has to come before the assignment below, since it needs the previous song.
        songAssetLoader.StopCaringAboutSongAudioDownload(SongTemplate, this);
        SongTemplate = song;
        quillAudio.PostEvent(gameConfigHandle.Data.Audio.MainMenuSongChange);

        if (song != null && !simulateSongNotDownloaded && songAssetLoader.HasDownloadedAudioForSong(song))
        {
            Play(song);
            return SelectMusicResponse.DownloadedPlayingNow;
        }

        // A null song ends up here as well, and gets DownloadPending without a download being
        // requested.
        quillAudio.PostEvent(gameConfigHandle.Data.Audio.AudioNotDownloadedStateTrigger);
        if (song != null)
        {
            Logger.LogCh(Channel, $"AppMusicSelector::SelectMusic {song.idLabel} but not downloaded so waiting");
            // SongTemplate is already set at this point, which matters because updates for a song
            // that isn't selected are ignored.
            songAssetLoader.RequestSongAudioDownloadUpdates(song, this, activateDownload: true);
        }
        return SelectMusicResponse.DownloadPending;
    }

    public void ToggleMusic(SongTemplate song)
    {
        if (song.id == SongTemplate?.id) StopMusic();
        else SelectMusic(song);
    }

    /// <summary>
    /// Leaves a pending download request alone. Its update then does nothing, because no song is
    /// selected.
    /// </summary>
    public void StopMusic()
    {
        musicPlayer.StopCurrentMusic();
        SongTemplate = null;
    }

    /// <summary>Selects a song whose music is already playing.</summary>
    public void SetSongFromFtue(SongTemplate song) => SongTemplate = song;

    /// <summary>
    /// Clears the selection without touching the music player. Afterwards the same song can be
    /// selected again, and no silenced song is left to resume.
    /// </summary>
    public void MarkMusicAsStopped() => SongTemplate = null;

    public void SongAudioLoadUpdate(SongAudioLoadState state, SongAudioLoadData data)
    {
        if (SongTemplate == null || simulateSongNotDownloaded) return;
        // Updates may still arrive for other songs. Only the selected one may start.
        if (state != SongAudioLoadState.AudioAvailable || data.SongTemplate.id != SongTemplate.id) return;
        // Keeps a repeated update from restarting the music. The second check covers a song set by
        // SetSongFromFtue, which never went through Play.
        if (songTemplatePlaying?.id == SongTemplate.id || musicPlayer.IsMusicPlaying(SongTemplate)) return;
        PlayDownloaded(SongTemplate);
    }

    /// <summary>
    /// Called when a developer changes the setting that treats songs as not downloaded. Plays the selected song if the setting is now off.
    /// </summary>
    void iPlayerPrefChangedListener<bool>.PlayerPrefChanged(PlayerPrefKeyItem<bool> item)
    {
        // Stored first, since the next line depends on the new value. Turning the setting on
        // doesn't stop music that is already playing.
        simulateSongNotDownloaded = item.Value;
        if (!simulateSongNotDownloaded && SongTemplate != null && SongTemplate != songTemplatePlaying) PlayDownloaded(SongTemplate);
    }

    /// <summary>
    /// Works with its parameter throughout, because the callback in Play may set SongTemplate to
    /// null.
    /// </summary>
    void PlayDownloaded(SongTemplate song)
    {
        Play(song);
        songAssetLoader.StopCaringAboutSongAudioDownload(song, this);
        Logger.LogCh(Channel, $"AppMusicSelector::SelectMusic {song.idLabel} is now downloaded so playing");
    }

    void Play(SongTemplate song)
    {
        // Set before the call, so that a failure reported during the call can still clear it. A
        // failure of a song that is no longer selected changes nothing.
        songTemplatePlaying = song;
        musicPlayer.PrepareNextMusic(song, playImmediately: true, result =>
        {
            // Forgets the failed song. Otherwise, selecting it again would do nothing.
            if (result.Success || SongTemplate != song) return;
            SongTemplate = null;
            songTemplatePlaying = null;
        });
    }

    void OnMenuSubStateChanged(KestrineAudioStateMenuSubFlowChangedEvent changed)
    {
        switch (changed.State)
        {
            case eMenuAudioSubFlowState.EventsTab or eMenuAudioSubFlowState.LiveOpsEventWheel:
                // Keeps the song through two such events in a row. With song A playing, EventsTab
                // silences A; at LiveOpsEventWheel, SongTemplate is null, so A is taken from
                // silenced.
                var before = SongTemplate ?? silenced;
                StopMusic();
                // Has to follow StopMusic, whose assignment to SongTemplate clears silenced.
                silenced = before;
                musicPlayer.SetMusicPreviewEnabled(true);
                break;
            // Resumes the stopped song, since these tabs don't begin with music of their own. The home screen selects its song itself.
            case eMenuAudioSubFlowState.ShopTab or eMenuAudioSubFlowState.LeaderboardTab or eMenuAudioSubFlowState.SocialTab
                or eMenuAudioSubFlowState.CustomisationsTab when silenced != null:
                SelectMusic(silenced);
                break;
        }
    }
}
