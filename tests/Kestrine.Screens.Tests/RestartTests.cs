using Kestrine.Game.Commands;
using Kestrine.Game.Delivery.Bundles;
using Kestrine.Game.Sound;
using Kestrine.Screens.Popups;

namespace Kestrine.Screens.Tests;

public sealed class RestartTests : MenusTest
{
    void Restart() => Session<Signal<RestartEvent>>().Dispatch(default);

    [Fact]
    public void A_new_session_applies_the_developer_settings_for_graphics_features()
    {
        var before = SessionContext.Current;
        Session<DeviceSettings>().Developer.ScalingOverride_GameTrackEQ.Value = BoolOverrideType.False;
        Restart();
        Until(() => SessionContext.Current is { } next && next && next != before && IsHome());
        Assert.False(Session<KestrineFeatureScaling>().GameTrackEqualizersActive);
    }

    [Fact]
    public void The_player_is_told_about_a_lost_save_before_the_new_game_asks_anything()
    {
        var before = SessionContext.Current;
        var word = LoseSave();
        Until(() => SessionContext.Current is { } next && next && next != before);
        Frames(120);
        Assert.Equal([word], SceneObject.FindAll<UIDialog>().Where(static dialog => dialog.State != ScreenState.Inactive));
        word.OnCloseClicked();
        Until(() => GoesOn(word));
    }

    [Fact]
    public void The_game_starts_normally_after_a_restart_during_the_message_about_a_lost_save()
    {
        var word = LoseSave();
        Restart();
        Until(() => GoesOn(word));
    }

    [Fact]
    public void The_message_that_another_program_uses_the_save_does_not_close_by_itself()
    {
        using (new FileStream(SavePath, FileMode.Open, FileAccess.ReadWrite, FileShare.None))
        {
            Restart();
            Until(static () => SceneObject.FindAll<PopupScreen>() is [{ State: ScreenState.Active }, ..]);
            var word = Assert.Single(SceneObject.FindAll<PopupScreen>());
            Frames(61 * 30);
            Assert.Equal([word], SceneObject.FindAll<PopupScreen>());
        }
        Restart();
        Until(IsHome);
    }

    static string SavePath =>
        Path.Combine(Engine.Platform.DataFolder, LocalSaves.GetSavePath(AppConfig.AppStartupType.Default, AppConfig.EndPointName));

    /// <returns>The popup that tells the player about the lost save.</returns>
    PopupScreen LoseSave()
    {
        var save = SavePath;
        Restart();
        foreach (var file in new[] { save, SafeFile.Previous(save) }) File.WriteAllBytes(file, [1, 2, 3]);
        PopupScreen? word = null;
        Until(() => SceneObject.FindAll<PopupScreen>() is [{ State: ScreenState.Active } open, ..] && (word = open));
        return word!;
    }

    bool GoesOn(PopupScreen word) =>
        IsHome() || SceneObject.FindAll<UIDialog>().Any(dialog => dialog != word && dialog.State == ScreenState.Active);

    [Fact]
    public void A_restart_destroys_even_objects_that_belong_to_no_context()
    {
        var before = SessionContext.Current;
        SceneObject stray = new("Stray");
        Restart();
        Until(() => SessionContext.Current is { } next && next && next != before && IsHome());
        Assert.False(stray);
    }

    [Fact]
    public void The_music_system_starts_even_if_its_sound_bank_is_not_loaded_before_the_session()
    {
        var before = SessionContext.Current;
        var banks = Session<AudioBankLoader>();
        Restart();
        // The bank is only unloaded after the restart, since it also contains the event that ends the last session's music.
        banks.UnloadImmediatelyLoadedBank(Config.AudioConfig.Settings!.MusicSystemMetaBankAsset!.id);
        Until(() => SessionContext.Current is { } next && next && next != before && IsHome());
        var hasBeat = false;
        Session<MusicPlayer>().ListenForBeat(() => hasBeat = true);
        Until(() => hasBeat);
    }

    [Fact]
    public void The_configuration_says_how_far_a_finger_may_move_in_a_tap()
    {
        var before = SessionContext.Current;
        Config.GameConfig.UIConfig.dragThresholdInCM = 2.54f;
        Restart();
        Until(() => SessionContext.Current is { } next && next && next != before && IsHome());
        Assert.InRange(Session<EventDispatcher>().DragThreshold, Display.Dpi - 2, Display.Dpi);
    }

    [Fact]
    public void Object_pools_survive_a_change_of_scene_but_not_a_restart()
    {
        SceneObject[] sleepers =
            [Session<KestrinePooling>().SleptContainer, DiSceneContext.Current!.Container.Resolve<KestrinePooling>()!.SleptContainer];
        var pool = Session<KestrinePooling>();
        SceneObject stray = new("Stray");
        Scenes.Load("blank");
        Until(() => !stray);
        Assert.All(sleepers, static container => Assert.True(container));
        Restart();
        Until(() => !sleepers[0] && !sleepers[1]);
        Assert.False(pool.IsAcceptingReturnedObjects);
    }

    [Fact]
    public void An_offline_game_can_load_asset_bundles_from_the_web()
    {
        const string Store = "https://bundles.example/";
        var built = (AppConfig.AppConnectivity, AssetBundleUtils.AssetBundleRemoteLocation);
        Config.AssetPatchConfigHandle.Data.downloadUrl = Store;
        AppConfig.AppConnectivity = AppConfig.AppConnectivityType.OfflineWithRemoteBundles;
        try
        {
            Restart();
            Until(static () => AssetBundleUtils.AssetBundleRemoteLocation == Store);
            Until(IsHome);
        }
        finally { (AppConfig.AppConnectivity, AssetBundleUtils.AssetBundleRemoteLocation) = built; }
    }

    [Fact]
    public void An_error_is_shown_and_the_menus_stay_closed_if_the_music_system_cannot_start()
    {
        List<Performance_AppStateChangedEvent.Stage> stages = [];
        Session<Signal<Performance_AppStateChangedEvent>>().Add(change => stages.Add(change.CurrentStage));
        Config.AudioConfig.Settings!.MusicSystemMetaBankAsset = new() { id = "sounds/missing" };
        Restart();
        Until(static () => AppContext.Instance.Container.Resolve<GameCanvas>()!.Screens.OfType<ErrorPopupScreen>().Any());
        Assert.False(IsHome());
        // The reported stages must show that the session had already begun, so that nobody looks for the fault in the session's start.
        Assert.Contains(Performance_AppStateChangedEvent.Stage.LoadedIntoSession, stages);
    }
}
