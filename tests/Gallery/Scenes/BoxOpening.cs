using Kestrine.Rules.Rewards;
using Kestrine.Screens.Boxes;

namespace Gallery.Scenes;

/// <summary>A box falls onto the stage, bursts open, and a song jumps out.</summary>
public class BoxOpening : GalleryScene
{
    public override float Duration => 3.2f;
    protected virtual string Box => "song";

    public override void Build()
    {
        PlayerInterface player = new();
        var opened = player.OpenBox(Box);
        Prepare(opened);
        var flow = player.AddDialog<OpenCaseFlow>("screens/boxes/open_case_flow");
        flow.Setup(opened.FindUnseenStepsOfType<GachaBoxTransactionStep>().Select(step => new GachaBoxBoxProvider(step)), PostOpenRecordBoxDestinationType.Unknown);
        flow.Enter();
    }

    protected virtual void Prepare(Transaction opened) { }
}

/// <summary>A box of cards, which find their case.</summary>
public sealed class CardBoxOpening : BoxOpening
{
    public override float Duration => 5;
    protected override string Box => "cards";
}
