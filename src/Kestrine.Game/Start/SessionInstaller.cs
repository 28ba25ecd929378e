using Kestrine.Rules.Conditions;
using Kestrine.Rules.Play;

namespace Kestrine.Game.Start;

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
        container.Bind<Requirements>();
        container.Bind<BeatmapInstanceSetupCreator>();
        container.Bind<BeatmapInstance>();
        // In this order: touches are judged by the song's time of the same frame.
        container.Bind<BeatmapPlayer>();
        container.Bind<InputController>();
        container.BindCommand<Signal<GotoRhythmGame_Event>, GotoRhythmGame_Command, GotoRhythmGame_Event>();
    }
}
