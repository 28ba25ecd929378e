using Kestrine.Game.Commands;
using Kestrine.Game.Start;
using Kestrine.Game.Widgets.Currencies;
using Kestrine.Model.Commands;
using Kestrine.Rules.Boxes;
using Kestrine.Rules.Execution;
using Kestrine.Rules.Player;
using Kestrine.Rules.Rewards;
using Kestrine.Rules.Songs;
using Kestrine.Screens.Home;
using Kestrine.Screens.Menu;
using Kestrine.Screens.Payments;
using Kestrine.Screens.Shop;
using Kestrine.Screens.Tutorials;

namespace Gallery.Scenes;

/// <summary>The shop of a new player.</summary>
public class Shop : Home
{
    DiContainer session = null!;

    public override float Duration => 1;

    protected override void Prepare(DiContainer session) => this.session = session;

    public override void Build()
    {
        base.Build();
        Await(() => Find<PlaySongScreen>().State == ScreenState.Active);
        Play();
        var menus = session.Resolve<ContextHolder>()!.FrontendContext!.Container;
        menus.Resolve<ICoroutineRunner>()!.StartCoroutine(menus.Resolve<MainMenuController>()!.StartFlow(MainMenuModel.Tab.Shop));
    }

    /// <summary>Called before the shop opens, to give the player what the scene needs.</summary>
    protected virtual void Play() { }

    protected T Session<T>() => session.Resolve<T>()!;

    public T Find<T>() where T : UIScreen => session.Resolve<UIContainer>()!.GetScreen<T>()!;

    protected T Request<T>() where T : UIScreen
    {
        T? screen = null;
        session.Resolve<ScreenManager>()!.RequestScreen<T>(loaded => screen = loaded);
        Await(() => screen);
        return screen!;
    }

    protected void Execute(MorvicCmdAudit command) => session.Resolve<IMorvicClient>()!.Execute(command);

    protected void Cheat(CheatType cheat, int amount = 0, long row = 0)
    {
        MorvicEnvironment.IsDebug = true;
        Execute(new Cheat_MorvicAudit(Config.GameConfig.Root) { cheat = cheat, value1 = amount, longvalue1 = row });
    }
}

/// <summary>The shop of a player who has saved some gems.</summary>
public abstract class ShopWithGems : Shop
{
    protected override void Play() => Cheat(CheatType.Currency, 250, Config.GameConfig.CommonCurrencies.HardCurrency!.id);
}

/// <summary>The whole shop, which scrolls to its end.</summary>
public sealed class ShopPage : ShopWithGems
{
    public override float Duration => 4;

    public override void Update(float time)
    {
        if (time > 0.9f) Find<ShopScreen>().Object.GetInChildren<ScrollView>()!.NormalizedPosition = new(0, 1 - (time - 0.9f) / 3);
    }
}

/// <summary>The dialog with the details of a box of songs.</summary>
public class ShopDetails : ShopWithGems
{
    public ShopDetails() => At(1, LookInto);

    public override float Duration => 2.4f;

    void LookInto()
    {
        var dialog = Request<ShopItemDetailsDialog>();
        dialog.Setup(Find<ShopScreen>().Content.Elements.First(element => IsLookedInto(element.Offer!)).Offer!.Item);
        dialog.Enter();
    }

    protected virtual bool IsLookedInto(ShopOffer offer) => offer.SongCount > 1;
}

/// <summary>The details of a box of songs, and the dialog with the link to a page that tells how likely each prize is.</summary>
public sealed class ShopChances : ShopDetails
{
    public ShopChances() => At(2, static () => SceneObject.FindAll<UIButton>().First(static button => button.Name == "Chances").OnTapped());

    public override float Duration => 3;

    protected override void Play()
    {
        Config.GameConfig.Config.dropRatesInfoUrlLoc = new() { id = "https://kestrine.example/chances" };
        base.Play();
    }
}

/// <summary>The details of a wishlist box while the player can add more songs to the wishlist. Then they like the first song.</summary>
public sealed class ShopWishlist : ShopDetails
{
    public ShopWishlist() => At(2, static () => SceneObject.FindAll<ShopSongListSongElement>().First().Object.GetAllInChildren<UIButton>()
        .First(static button => button.Name == "Like").OnTapped());

    protected override void Play()
    {
        base.Play();
        Cheat(CheatType.Currency, StarsOf("rooftop"), Config.GameConfig.CommonCurrencies.StarsCurrency!.id);
        Execute(new ShopSystemRefresh_MorvicAudit(Config.GameConfig.Root));
        Execute(new UpdateLikedBeatmaps_MorvicAudit(
            Config.GameConfig.Root) { toAdd = [.. Session<CampaignSongsSystem>().GetUnownedBeatmapsInUserCampaignEnumerable().Take(2)] });
    }

    protected override bool IsLookedInto(ShopOffer offer) => offer.WishlistBox != null;
}

/// <summary>The details of a pack with several rewards. Then the list of its songs scrolls.</summary>
public sealed class ShopPack : ShopDetails
{
    public ShopPack() => At(2, static () => SceneObject.FindAll<ShopSongListElement>()[0].Object.Get<ScrollView>()!.ScrollBy(new(0, 180)));

    protected override bool IsLookedInto(ShopOffer offer) => offer.Rewards.Count > 1;
}

/// <summary>The details of a box that contains one of several cosmetic items.</summary>
public sealed class ShopSurprise : ShopDetails
{
    protected override bool IsLookedInto(ShopOffer offer) => offer.Rewards is [CosmeticGachaBoxRewardTemplate];
}

/// <summary>The player takes the daily gift.</summary>
public sealed class ShopGift : Shop
{
    public ShopGift() => At(0.9f, () => Find<ShopScreen>().Content.Elements[0].Object.GetInChildren<UIButtonText>()!.OnTapped());

    public override float Duration => 2.6f;
}

/// <summary>A player with thirty gems taps the song of the day, which costs more.</summary>
public sealed class ShopTooDear : Shop
{
    public ShopTooDear() => At(1, () => Find<ShopScreen>().Content.Elements.First(static element => element.HasMusic)
        .Object.GetInChildren<UIButtonText>()!.OnTapped());

    public override float Duration => 3;

    protected override void Play()
    {
        var gems = Config.GameConfig.CommonCurrencies.HardCurrency!;
        Session<UserCurrencies>().Set(gems, 30, null);
        Request<CurrencyHUD>().UpdateCurrencyToCurrent(gems);
    }
}

/// <summary>The shop of an experienced player, in English, German and Arabic.</summary>
public sealed class ShopOfAnOldHand : Shop
{
    static readonly string[] languages = ["en", "en", "de", "ar"];
    int shown = -1;

    public override float Duration => languages.Length - 1;

    protected override void Play()
    {
        Cheat(CheatType.SkipTutorial);
        Execute(new Season_UpdateSeason_MorvicAudit(Config.GameConfig.Root));
    }

    public override void Update(float time)
    {
        if ((int)(time + 0.1f) == shown) return;
        shown = (int)(time + 0.1f);
        Lang.Language = Vantor.Text.Font.Language = languages[shown];
        AppContext.Instance.Container.Resolve<LocalisationSystem>()!.DispatchLocalisationChangedEvent();
        Find<ShopScreen>().Object.GetInChildren<ScrollView>()!.NormalizedPosition = new(0, shown == 0 ? 1 : 0.8f);
    }
}

/// <summary>Bubbles on the home screen announce the season and the events.</summary>
public sealed class HomeBubbles : Home
{
    public override float Duration => 6;

    protected override void Prepare(DiContainer session)
    {
        // Marks the league's announcement as seen. The home screen would show it before the bubbles.
        session.Resolve<UserFtueFlags>()!.SetFlag(Array.Find(Config.GameConfig.FtueFlags, static flag => flag.idLabel == "league-open"));
        var currencies = session.Resolve<UserCurrencies>()!;
        var stars = StarsOf("milestone-2");
        currencies.Set(currencies.StarCurrencyDefinition!, stars, null);
        var client = session.Resolve<IMorvicClient>()!;
        while (session.Resolve<StarMilestonesSystem>()!.GetFirstClaimableMilestone(stars) is { } milestone)
            client.Execute(new ClaimStarMilestone_MorvicAudit(milestone.Root) { milestone = milestone });
        client.Execute(new ShopSystemRefresh_MorvicAudit(Config.GameConfig.Root));
        client.Execute(new Season_UpdateSeason_MorvicAudit(Config.GameConfig.Root));
        client.Execute(new MarkTransactionStepSeen_MorvicAudit(
            Config.GameConfig.Root) { uids = [.. session.Resolve<UserTransactions>()!.GetAllSteps().Select(step => step.Uid)] });
    }

    public override void Update(float time)
    {
        foreach (var dialog in SceneObject.FindAll<ShopItemDetailsDialog>().Where(dialog => dialog.CanClose())) dialog.Close();
        if (time < 4) return;
        foreach (var bubble in SceneObject.FindAll<TutorialPopupBubbleUi>()) bubble.Object.Find("Bubble/Body")!.Get<UIButton>()!.OnTapped();
    }
}
