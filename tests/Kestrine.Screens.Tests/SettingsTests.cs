using Kestrine.Game.Sound;
using Kestrine.Rules.Cosmetics;
using Kestrine.Screens.Accounts;
using Kestrine.Screens.Calibration;
using Kestrine.Screens.Settings;
using Kestrine.Screens.Shell;
using Quillon.UI.Animation.Controls;

namespace Kestrine.Screens.Tests;

public sealed class SettingsTests : MenusTest
{
    [Fact]
    public void The_Facebook_row_appears_as_soon_as_social_features_are_unlocked()
    {
        Config.GameConfig.Config.FacebookEnabled = [new(Config.Root)];
        Assert.False(OpenAndLookForFacebook());
        Find<SettingsDialog>().Close();
        Until(IsHome);
        Config.GameConfig.FtueConfig.socialUnlockedRequirement = null;
        Assert.True(OpenAndLookForFacebook());
    }

    [Fact]
    public void An_unavailable_help_button_is_hidden_together_with_its_row()
    {
        var template = Vantor.Templates.Template.Parse("test/help", """
            <Template id="test/help" extends="screens/settings/support_dialog">
              <Set on="." SupportDialog.playerSupportObj="#DeskRow"/>
              <Object name="DeskRow"/>
            </Template>
            """);
        var help = DiSceneContext.Current!.Container.Resolve<VantorFactory>()!
            .InstantiateUIScreen<SupportDialog>(template.Original, Session<GameCanvas>().DialogLayer)!;
        // This game has no help desk.
        Assert.False(help.Object.Find("DeskRow")!.Active);
    }

    [Fact]
    public void Developer_settings_for_graphics_features_apply_after_a_restart()
    {
        var scaling = Session<KestrineFeatureScaling>();
        Assert.True(scaling.GameTrackVFXActive);
        Session<DeviceSettings>().Developer.ScalingOverride_GameTrackVFX.Value = BoolOverrideType.False;
        Session<Signal<RestartEvent>>().Dispatch(default);
        Until(() => !scaling.GameTrackVFXActive);
    }

    [Fact]
    public void The_music_of_home_resumes_after_a_calibration()
    {
        var player = Session<MusicPlayer>();
        var song = Session<AppMusicSelector>().SongTemplate!;
        Until(() => player.IsMusicPlaying(song));
        Menus<ScreenManager>().RequestDialog<ManualCalibrationNumericScreen>();
        Until(IsOpen<ManualCalibrationNumericScreen>);
        Press(Find<ManualCalibrationNumericScreen>().Object, "Start");
        Until(() => !player.IsMusicPlaying(song));
        Find<ManualCalibrationNumericScreen>().CloseNow();
        Until(() => player.IsMusicPlaying(song));
    }

    [Fact]
    public void Changed_settings_are_kept_even_if_the_game_quits_with_the_dialog_open()
    {
        Config.GameConfig.FeatureFlags.ShufflePlayAutoShuffleEnabled = new() { matches = [new()] };
        Menus<ScreenManager>().RequestDialog<SettingsDialog>();
        Until(IsOpen<SettingsDialog>);
        var row = Find<SettingsDialog>().Object.GetAllInChildren<SettingsDialogElement>()
            .First(static row => row.GetInChildren<TamberText>()!.Text == Lang.Tran("auto-shuffle-options-title"));
        row.GetInChildren<FlowToggle>()!.IsOn = false;
        var chosen = Session<UserPlayerCustomisations>();
        Assert.True(chosen.AutoShuffleEnabled);
        Engine.Quit();
        Engine.Frame();
        Engine.Restart();
        GameStart.Begin();
        Assert.NotSame(chosen, Session<UserPlayerCustomisations>());
        Assert.False(Session<UserPlayerCustomisations>().AutoShuffleEnabled);
    }

    bool OpenAndLookForFacebook()
    {
        Menus<ScreenManager>().RequestDialog<SettingsDialog>();
        Until(IsOpen<SettingsDialog>);
        return Find<SettingsDialog>().Object.GetAllInChildren<SyncFacebookButton>(true).Single().Object.ActiveInHierarchy;
    }
}
