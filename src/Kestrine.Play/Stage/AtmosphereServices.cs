namespace Kestrine.Play.Stage;

public static class AtmosphereServices
{
    /// <summary>Binds the services for the track and the stage, except those that the notes and the scoring also need.</summary>
    public static void BindTrackAndStage(this DiContainer container)
    {
        container.Bind<GameCamera>()
            .FromMethod(resolving => resolving.Resolve<RhythmGameAsset>()!.Object.GetInParents<GameCamera>(true)!).Lazy();
        container.Bind<RhythmGameColours>().Lazy();
        container.Bind<LiveOpsTrackSkinSettings>().FromMethod(_ => Config.LiveOpsTrackSkinConfig.TrackSkinSettings ?? new()).Lazy();
    }
}
