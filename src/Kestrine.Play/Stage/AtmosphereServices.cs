namespace Kestrine.Play.Stage;

public static class AtmosphereServices
{
    /// <summary>What the track and the stage around it need, beside the notes' and scoring's services.</summary>
    public static void BindTrackAndStage(this DiContainer container)
    {
        container.Bind<GameCamera>()
            .FromMethod(resolving => resolving.Resolve<RhythmGameAsset>()!.Object.GetInParents<GameCamera>(true)!).Lazy();
        container.Bind<RhythmGameColours>().Lazy();
        container.Bind<LiveOpsTrackSkinSettings>().FromMethod(_ => Config.LiveOpsTrackSkinConfig.TrackSkinSettings ?? new()).Lazy();
    }
}
