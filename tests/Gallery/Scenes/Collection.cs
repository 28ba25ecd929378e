using Kestrine.Game.Commands;
using Kestrine.Game.Start;
using Kestrine.Rules.Boxes;
using Kestrine.Rules.Rewards;
using Kestrine.Rules.Songs;
using Kestrine.Screens.Boxes;
using Kestrine.Screens.Collection;
using Kestrine.Screens.Home;

namespace Gallery.Scenes;

/// <summary>The song collection of a new player. Base class of the collection's other scenes.</summary>
public class Collection : Home
{
    DiContainer session = null!;
    int done;

    public override float Duration => 1.6f;

    /// <summary>The scene's actions in order, each with its time in seconds.</summary>
    protected virtual (float Time, Action Do)[] Steps => [(0.8f, Open)];

    protected void Open() => Menus.Resolve<SongCollectionController>()!.Show();
    protected DiContainer Menus => session.Resolve<ContextHolder>()!.FrontendContext!.Container;
    protected T[] FindAll<T>() where T : Component => Menus.Resolve<GameCanvas>()!.DialogLayer.Object.GetAllInChildren<T>();
    protected T Find<T>() where T : Component => FindAll<T>()[0];
    protected void Like(int row) => FindAll<SongListSongElement>()[row].Object.Find("Like")!.Get<UIButton>()!.OnTapped();
    /// <summary>Taps the button with this name. First waits until the button exists, since another thread may have to load it.</summary>
    protected void Tap(string button)
    {
        UIButton? found = null;
        Await(() => (found = Array.Find(FindAll<UIButton>(), candidate => candidate.Name == button)) != null);
        found!.OnTapped();
    }

    protected override void Prepare(DiContainer session) => this.session = session;

    public override void Update(float time)
    {
        Await(() => !Background.IsBusy);
        for (; done < Steps.Length && time >= Steps[done].Time; done++) Steps[done].Do();
    }
}

/// <summary>The collection of a player who has nearly all songs, with high scores.</summary>
public class FullCollection : Collection
{
    protected override void Prepare(DiContainer session)
    {
        base.Prepare(session);
        var (beatmaps, grading) = (session.Resolve<UserBeatmaps>()!, session.Resolve<GradingSystem>()!);
        foreach (var song in session.Resolve<CampaignSongsSystem>()!.AllBeatmapsInUserCampaign.Skip(3))
            beatmaps.Cmd_CreateBeatmapTO(song, BeatmapRewardSource.VinylRecordBox);
        foreach (var (song, i) in beatmaps.Songs.Select(static (song, i) => (song, i)).Where(static entry => entry.i % 5 != 0))
        {
            var score = 1 - i % 37 / 45.0;
            song.PlayedCount = i % 5;
            song.HighestScore = new(song.Root)
            {
                normalizedScore = score,
                absoluteScore = BeatmapScoreExtensions.ConvertNormalizedScoreToAbsoluteScore(
                    score, song.template.GetDifficulty()!, Config.GameConfig),
            };
            song.HighestGrade = grading.CalculateGradeFromScore(song.HighestScore, song.template);
        }
    }
}

/// <summary>The collection's pages: songs of one genre, deluxe songs that can still be won, and the cases.</summary>
public sealed class CollectionPages : Collection
{
    public override float Duration => 3.6f;

    protected override (float Time, Action Do)[] Steps =>
        [(0.5f, Open), (1.2f, () => FindAll<SongTagListItem>()[1].Get<UIButton>()!.OnTapped()), (2, () => Tap("Deluxe")),
            (2.8f, () => Tap("ToCases")), (3.2f, () => Find<CaseInventoryList>().Get<ScrollView>()!.NormalizedPosition = new(0, 0.5f))];
}

/// <summary>The dialog of filters opens, and two filters shorten the list of songs.</summary>
public sealed class FilteringSongs : Collection
{
    public override float Duration => 3.2f;

    protected override (float Time, Action Do)[] Steps =>
    [
        (0.6f, Open), (1.2f, () => Menus.Resolve<ScreenManager>()!.RequestDialog<SongCollection_FilterPopup>()),
        (1.8f, () => Filter("unowned")), (2.1f, () => Filter("rock")), (2.4f, () => Find<SongCollection_FilterPopup>().Close()),
    ];

    void Filter(string label) =>
        Menus.Resolve<SongCollectionFilterController>()!.ToggleFilter(
            Array.Find(Config.GameConfig.SongCollectionFilters, filter => filter.idLabel == label), enableMultiFilters: false);
}

/// <summary>The player likes two songs, whose hearts fly to the wishlist, and then opens the wishlist.</summary>
public sealed class Wishing : Collection
{
    public override float Duration => 3.6f;

    protected override (float Time, Action Do)[] Steps =>
        [(0.6f, Open), (1.2f, () => Like(3)), (1.5f, () => Like(4)),
            (2.6f, () => Find<WishlistProgressElement>().Get<UIButton>()!.OnTapped())];
}

/// <summary>A search without a result, and then the collection in German, Japanese and Arabic. One song's title hardly fits.</summary>
public sealed class CollectionInLanguages : FullCollection
{
    const string LongTitle = "Slow Boat, Warm Rain (The Long Way Home Through the Old Harbour)";

    public override float Duration => 5;

    protected override (float Time, Action Do)[] Steps =>
    [
        (0.5f, Open),
        (0.9f, () => Search("zzz", [])),
        (1.1f, () => Search("", null)),
        (1.6f, () => Find<SongListSongElement>().Object.Find("Face/Title")!.Get<TamberText>()!.SetLocalisedText(LongTitle)),
        (2.1f, () => ChangeLanguage("de")), (3.1f, () => ChangeLanguage("ja")), (4.1f, () => ChangeLanguage("ar")),
    ];

    void Search(string text, List<BeatmapTemplate>? found)
    {
        Find<InputField>().Text = text;
        Menus.Resolve<Signal<SongCollection_SearchEvent>>()!.Dispatch(new(found));
    }

    void ChangeLanguage(string language)
    {
        Lang.Language = Vantor.Text.Font.Language = language;
        Menus.Resolve<LocalisationSystem>()!.DispatchLocalisationChangedEvent();
    }
}

/// <summary>A wishlist box requires that the player likes more songs, and can be opened as soon as enough are liked.</summary>
public sealed class WishlistBox : Collection
{
    public override float Duration => 2.4f;

    protected override (float Time, Action Do)[] Steps =>
    [
        (0.6f, () => Menus.Resolve<EventBus>()!.Fire(new SongCollectionController.JumpToSongCollectionEvent
        {
            FilterTypeToSet = SongCollectionFilterType.UnownedSongs, OpeningWishlistBox = true, OnlyShowWishlistRelated = true,
        })),
        (1.4f, () => Like(3)), (1.6f, () => Like(4)), (1.8f, () => Like(5)),
    ];
}

/// <summary>The wishlist's case gets its last card while the wishlist is empty.</summary>
public sealed class WishlistCaseFilled : Collection
{
    public override float Duration => 9;

    protected override (float Time, Action Do)[] Steps =>
        [(0.6f, GiveLastCard), (4, () => Tap("Choose")), (5, () => Tap("Fill")), (5.6f, () => Tap("ButtonB"))];

    void GiveLastCard()
    {
        Kestrine.Rules.Execution.MorvicEnvironment.IsDebug = true;
        var (root, card) = (Config.GameConfig.Root, Config.GameConfig.Cards.First(static card => card.GiveLikedSong));
        var (client, cases, rewards) = (Menus.Resolve<IMorvicClient>()!, Menus.Resolve<UserCases>()!, Menus.Resolve<IRewardSystem>()!);
        client.Execute(new Cheat_MorvicAudit(
            root) { cheat = CheatType.Currency, value1 = 60, longvalue1 = Config.GameConfig.CommonCurrencies.StarsCurrency!.id });
        while (Menus.Resolve<StarMilestonesSystem>()!.GetFirstClaimableMilestone(60) is { } milestone)
            client.Execute(new ClaimStarMilestone_MorvicAudit(root) { milestone = milestone });
        client.Execute(new MarkTransactionStepSeen_MorvicAudit(
            root) { uids = [.. Menus.Resolve<UserTransactions>()!.GetAllSteps().Select(static step => step.Uid)] });
        var caseTemplate = Menus.Resolve<CasesSystem>()!.GetCaseForCard(card)!;
        cases.Data.cards.Add(new(root) { caseTemplate = caseTemplate, count = cases.GetCardCountRequiredToOpenCase(caseTemplate) - 1 });
        rewards.AddRewardFromTemplate(
            new CardRewardTemplate(root) { card = card, amount = 1 }, rewards.CreateTransaction(RewardSource.ClaimableReward),
            null).Complete();
        Menus.Resolve<PlaySongScreenController>()!.ShowPostTransitionPopupsIfNotAlready();
    }
}

/// <summary>Two carousels that present songs: one shows a single song at a time, the other several side by side.</summary>
public sealed class SongCarousels : Collection
{
    public override float Duration => 9.5f;

    protected override (float Time, Action Do)[] Steps => [(0.6f, Build)];

    new void Build()
    {
        var layer = Menus.Resolve<GameCanvas>()!.DialogLayer.Object;
        foreach (var (template, y) in (ReadOnlySpan<(string, float)>)[("screens/season/songs", 300), ("songs/carousel_band", -300)])
        {
            var carousel = Menus.Resolve<VantorFactory>()!
                .InstantiateFromPrefab<Kestrine.Screens.SongCarousels.SongCarouselView>(Assets.Load<Template>(template)!.Original, layer)!;
            carousel.Rect.AnchoredPosition = new(0, y);
            carousel.Setup([.. Menus.Resolve<CampaignSongsSystem>()!.AllBeatmapsInUserCampaign.Take(5)]);
        }
    }
}
