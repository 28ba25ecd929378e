using Kestrine.Rules.Boxes;
using Kestrine.Rules.Rewards;
using Kestrine.Rules.Songs;
using Kestrine.Screens.Boxes;

namespace Gallery.Scenes;

/// <summary>A box falls onto the stage, bursts open, and a song jumps out.</summary>
public class BoxOpening : GalleryScene
{
    PlayerInterface player = null!;
    int tapped;

    public override float Duration => 3.2f;
    protected virtual string Box => "song";
    /// <summary>When, and where: from the lower left corner, in parts of the screen.</summary>
    protected virtual (float Time, float X, float Y)[] Taps => [];

    public override void Build()
    {
        player = new();
        BeforeOpening(player);
        var opened = player.OpenBox(Box);
        Prepare(player, opened);
        var flow = player.AddDialog<OpenCaseFlow>("screens/boxes/open_case_flow");
        flow.Setup(opened.FindUnseenStepsOfType<GachaBoxTransactionStep>().Select(step => new GachaBoxBoxProvider(step)), PostOpenRecordBoxDestinationType.Unknown);
        flow.Enter();
    }

    protected virtual void BeforeOpening(PlayerInterface player) { }
    protected virtual void Prepare(PlayerInterface player, Transaction opened) { }

    public override void Update(float time)
    {
        if (tapped >= Taps.Length || time < Taps[tapped].Time) return;
        var screen = player.Get<GameCanvas>().DialogLayer.ScreenArea;
        var at = screen.Min + screen.Size * new Vector2(Taps[tapped].X, Taps[tapped].Y);
        Input.Inject(1, TouchPhase.Began, at);
        Input.Inject(1, TouchPhase.Ended, at);
        tapped++;
    }
}

/// <summary>A box of cards, which find their case.</summary>
public sealed class CardBoxOpening : BoxOpening
{
    public override float Duration => 5;
    protected override string Box => "cards";
    protected override (float Time, float X, float Y)[] Taps => [(2.6f, 0.5f, 0.66f)];
}

/// <summary>The last cards that a case needed, and the song in it.</summary>
public sealed class CaseFilled : BoxOpening
{
    public override float Duration => 9;
    protected override string Box => "cards";
    protected override (float Time, float X, float Y)[] Taps => [(2.6f, 0.35f, 0.66f), (5.6f, 0.5f, 0.14f)];

    protected override void BeforeOpening(PlayerInterface player)
    {
        var cases = player.Get<UserCases>().Data;
        foreach (var entry in cases.countRequiredToOpenCase)
            cases.cards.Add(new(player.Root) { caseTemplate = entry.caseTemplate, count = entry.count - 2 });
    }
}

/// <summary>Three songs, of which the player takes one.</summary>
public sealed class SongOptions : BoxOpening
{
    public override float Duration => 5;
    protected override (float Time, float X, float Y)[] Taps => [(2.7f, 0.2f, 0.6f), (3.3f, 0.5f, 0.14f)];

    protected override void Prepare(PlayerInterface player, Transaction opened)
    {
        var selection = opened.FindStepOfType<GachaBoxTransactionStep>(YesNoAny.Any)!.GachaBox!.beatmapSelection!;
        selection.beatmapsAreOptions = true;
        selection.beatmaps = [.. player.Get<CampaignSongsSystem>().GetUnownedBeatmapsInUserCampaignEnumerable().DistinctBy(beatmap => beatmap.Song).Take(3)];
    }
}
