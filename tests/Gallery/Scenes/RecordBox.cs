using Kestrine.Screens.PrizeStage;

namespace Gallery.Scenes;

/// <summary>The animation of a record box on the prize stage, without the rewards that come out of it.</summary>
public sealed class RecordBox : GalleryScene
{
    public override float Duration => 2.4f;

    public override void Build()
    {
        PlayerFixture player = new();
        var stage = player.Get<VantorFactory>().InstantiateFromPrefab(Assets.Load<Template>("screens/boxes/prize_stage")!.Original)!;
        stage.GetInChildren<Camera>()!.ClearColor = Color.FromRgba(0x0B0420FF);
        var look = Config.GameConfig.GachaBoxVisuals.First(visual => visual.idLabel == "song").OpeningVisual!;
        var model = Assets.Load<Template>(look.asset!.prefab!.id)!;
        var box = player.Get<VantorFactory>().InstantiateFromPrefab<GachaBoxOpeningSequence>(model.Original, stage.Find("Content"))!;
        box.Setup(look, null);
        Routine.Start(box.GetMotionChainStep().Play(null, 1));
    }
}
