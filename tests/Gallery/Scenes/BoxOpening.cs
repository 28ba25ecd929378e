using Kestrine.Rules.Boxes;
using Kestrine.Rules.Rewards;
using Kestrine.Rules.Songs;
using Kestrine.Screens.Boxes;
using Kestrine.Screens.PrizeStage;

namespace Gallery.Scenes;

/// <summary>A box falls onto the stage, bursts open, and a song jumps out.</summary>
public class BoxOpening : GalleryScene
{
    const float TimeToSee = 0.7f;

    OpenCaseFlow flow = null!;
    UIButton? next;
    float isThereSince;

    public override float Duration => 3.2f;
    protected virtual string Box => "song";
    protected virtual int MoreBoxes => 0;
    /// <summary>
    /// The names of the buttons that the scene taps until a song is won. Each is visible for a moment before it is tapped.
    /// </summary>
    protected virtual string[] Taps => [];

    public override void Build()
    {
        PlayerFixture player = new();
        BeforeOpening(player);
        var opened = player.OpenBox(Box);
        Prepare(player, opened);
        flow = player.AddDialog<OpenCaseFlow>("screens/boxes/open_case_flow");
        IEnumerable<Transaction> all = [opened, .. Enumerable.Range(0, MoreBoxes).Select(_ => player.OpenBox(Box))];
        flow.Setup(all.SelectMany(static one => one.FindUnseenStepsOfType<GachaBoxTransactionStep>())
            .Select(step => new GachaBoxBoxProvider(step)), PostOpenRecordBoxDestinationType.Unknown);
        flow.Enter();
    }

    protected virtual void BeforeOpening(PlayerFixture player) { }
    protected virtual void Prepare(PlayerFixture player, Transaction opened) { }

    public override void Update(float time)
    {
        var button = flow.CurrentBeatmap != null ? null
            : flow.GetAllInChildren<UIButton>().LastOrDefault(button => Taps.Contains(button.Name) && button.FullyInteractable);
        if (button != next) (next, isThereSince) = (button, time);
        if (!button || time < isThereSince + TimeToSee) return;
        var at = button.Rect.ScreenArea.Min + button.Rect.ScreenArea.Size / 2;
        Input.Inject(1, TouchPhase.Began, at);
        Input.Inject(1, TouchPhase.Ended, at);
        next = null;
    }
}

/// <summary>A gift from the star road. The number of stars for it is shown before it falls onto the stage, and when it opens.</summary>
public sealed class StarRoadPresent : BoxOpening
{
    public override float Duration => 5;
    protected override string Box => "gift";

    protected override void Prepare(PlayerFixture player, Transaction opened) =>
        opened.StarMilestone = Array.Find(Config.GameConfig.StarMilestones, milestone =>
            milestone.reward is GachaBoxRewardTemplate { GachaBox: { } present } && present.idLabel == Box);
}

/// <summary>The first of ten boxes that open one after another. A tap speeds up all of them.</summary>
public sealed class ManyBoxes : BoxOpening
{
    protected override int MoreBoxes => 9;
}

/// <summary>A box of cards, which go into their case.</summary>
public sealed class CardBoxOpening : BoxOpening
{
    public override float Duration => 5;
    protected override string Box => "cards";
    protected override string[] Taps => ["Option"];
}

/// <summary>A box with two kinds of cards. The player gets both.</summary>
public sealed class CardsOfTwoKinds : BoxOpening
{
    public override float Duration => 9;
    protected override string Box => "cards";

    protected override void BeforeOpening(PlayerFixture player)
    {
        foreach (var picker in Config.GameConfig.CardPickers) (picker.numCardTypes, picker.allowChoice) = (2, false);
    }
}

/// <summary>A case gets its last cards, and gives the song in it.</summary>
public sealed class CaseFilled : BoxOpening
{
    public override float Duration => 9;
    protected override string Box => "cards";
    protected override string[] Taps => ["Option", "Accept"];

    protected override void BeforeOpening(PlayerFixture player)
    {
        var cases = player.Get<UserCases>().Data;
        foreach (var entry in cases.countRequiredToOpenCase)
            cases.cards.Add(new(player.Root) { caseTemplate = entry.caseTemplate, count = entry.count - 2 });
    }
}

/// <summary>Three songs, of which the player takes one. One is new, and two are other versions of songs that the player has.</summary>
public sealed class SongOptions : BoxOpening
{
    public override float Duration => 5;
    protected override string[] Taps => ["SongOption", "Take"];

    protected override void Prepare(PlayerFixture player, Transaction opened)
    {
        var selection = opened.FindStepOfType<GachaBoxTransactionStep>(YesNoAny.Any)!.GachaBox!.beatmapSelection!;
        selection.beatmapsAreOptions = true;
        var owned = player.Get<UserBeatmaps>();
        var songs = Config.SongConfig.Beatmaps.Where(static beatmap => !beatmap.IsTutorial()).GroupBy(static beatmap => beatmap.Song)
            .Where(versions => !versions.Any(owned.IsOwned)).Take(3).Select(static versions => versions.ToList()).ToList();
        foreach (var versions in songs.Skip(1)) owned.Cmd_CreateBeatmapTO(versions[0], BeatmapRewardSource.VinylRecordBox);
        selection.beatmaps =
        [
            songs[0][0],
            songs[1][1],
            songs[2].First(static beatmap => beatmap.GetBeatmapType() == BeatmapVariantType.Promode),
        ];
    }
}

/// <summary>The player chooses a case for cards that fit any case.</summary>
public sealed class WildCards : BoxOpening
{
    public override float Duration => 7;
    protected override string Box => "cards";
    protected override string[] Taps => ["CaseOption"];

    protected override void Prepare(PlayerFixture player, Transaction opened)
    {
        var selection = opened.FindStepOfType<GachaBoxTransactionStep>(YesNoAny.Any)!.GachaBox!.cardSelection!;
        selection.needsToChoose = false;
        var cases = Config.GameConfig.CaseSettings.allCardBoxes;
        selection.cardOptions[0].card!.CaseChoices = [.. cases.Where(static entry => entry.gachaBoxToGenerate != null)];
    }
}

/// <summary>A box gives a song from the player's wishlist.</summary>
public sealed class WishComesTrue : BoxOpening
{
    public override float Duration => 4;
    protected override string Box => "wishlist";

    protected override void BeforeOpening(PlayerFixture player) =>
        player.Client.Execute(new UpdateLikedBeatmaps_MorvicAudit(player.Root)
        {
            toAdd = [.. player.Get<CampaignSongsSystem>().GetUnownedBeatmapsInUserCampaignEnumerable().Take(10)],
        });
}

/// <summary>Three songs from one box, in a simpler dialog. The scene goes on to the second song.</summary>
public sealed class RecordBoxOfThreeSongs : GalleryScene
{
    const float TimeOfTap = 4;

    OpenRecordBoxDialog dialog = null!;

    public override float Duration => 5.6f;

    public override void Build()
    {
        PlayerFixture player = new();
        dialog = player.AddDialog<OpenRecordBoxDialog>("screens/boxes/songs_of_box_dialog");
        dialog.Setup(new() { Beatmaps = [.. player.Get<CampaignSongsSystem>().GetUnownedBeatmapsInUserCampaignEnumerable().Take(3)] });
        dialog.Enter();
    }

    public override void Update(float time)
    {
        if (time >= TimeOfTap && dialog.CurrentBeatmap == dialog.Beatmaps[0]) dialog.HandleAcceptSelected();
    }
}
