using Kestrine.Game.Start;
using Kestrine.Game.UI.Loading;
using Kestrine.Screens.Play;
using Kestrine.Screens.Popups;

namespace Kestrine.Screens.Shell;

/// <summary>What one player's session has, through all of its plays.</summary>
public sealed class SessionInstaller : DiVantorInstaller, IMultipleInjectable
{
    public override void InstallTo(DiVantorContainer container)
    {
        container.Bind<IDiUpdater>().And<IDiLateUpdater>().From<DiVantorBehaviour>();
        container.Bind<Signal<PauseResumeOrRestartEvent>>();
        container.Bind<VantorFactory>();
        container.Bind<StreamingSessionUtils>();
        container.Bind<SessionTrackSkinAssetLoader>();
        container.Bind<GradingSystem>();
        container.Bind<SongListResults>().Lazy();
        container.Bind<MyProfileTO>().FromInstance(new MyProfileTO());
        container.Bind<IMorvicTime>().And<IMorvicClock>().From<DeviceTime>();
        container.Bind<KestrineTime>();
        container.Bind<Requirements>();
        container.Bind<BeatmapInstanceSetupCreator>();
        container.Bind<BeatmapDataAssetsLoader>();
        container.Bind<BeatmapInstance>();
        // In this order: touches are judged by the song's time of the same frame.
        container.Bind<BeatmapPlayer>();
        container.BindFromFactory<iInputControllerImplementation, InputControllerFactory>();
        container.Bind<InputController>();
        container.Bind<LoadingScreenControllerSessionContext>();
        container.Bind<PopupListenerSessionContext>();
        container.Bind<ContextScreens>().From<SessionContextScreens>();
        container.Bind<ToasterManager>();
        container.Bind<Signal<ManualCalibrationToggleSongEvent>>();
        container.Bind<Signal<ManualCalibrationRestartSongEvent>>();
        container.Bind<Signal<ManualCalibrationToggleDebugEvent>>();
        container.Bind<Signal<ManualCalibrationSetCalibrationEvent>>();
        container.Bind<Signal<ManualCalibrationNextStepEvent>>();
        container.BindCommand<Signal<GotoMainMenu_Event>, GotoMainMenu_Command, GotoMainMenu_Event>();
        container.BindCommand<Signal<GotoRhythmGame_Event>, GotoRhythmGame_Command, GotoRhythmGame_Event>();
    }
}
