using Kestrine.Game.Commands;
using Kestrine.Game.Start;
using Kestrine.Model.Commands;
using Kestrine.Rules.Execution;
using Kestrine.Screens.Home;
using Kestrine.Screens.Menu;
using Kestrine.Screens.Shop;

namespace Gallery.Scenes;

/// <summary>The shop, as a new player finds it.</summary>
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

    /// <summary>What the player has reached before.</summary>
    protected virtual void Play() { }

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

/// <summary>All of the page, for a player who has saved some gems.</summary>
public class ShopPage : Shop
{
    public override float Duration => 4;

    protected override void Play() => Cheat(CheatType.Currency, 250, Config.GameConfig.CommonCurrencies.HardCurrency!.id);

    public override void Update(float time)
    {
        if (time > 0.9f) Find<ShopScreen>().Object.GetInChildren<ScrollView>()!.NormalizedPosition = new(0, 1 - (time - 0.9f) / 3);
    }
}

/// <summary>A box of songs, looked into.</summary>
public class ShopDetails : ShopPage
{
    bool isOpen;

    public override float Duration => 2.4f;

    public override void Update(float time)
    {
        if (isOpen || time < 1) return;
        isOpen = true;
        var dialog = Request<ShopItemDetailsDialog>();
        dialog.Setup(Find<ShopScreen>().Content.Elements.First(element => IsLookedInto(element.Offer!)).Offer!.Item);
        dialog.Enter();
    }

    protected virtual bool IsLookedInto(ShopOffer offer) => offer.SongCount > 1;
}

/// <summary>A pack of several things.</summary>
public sealed class ShopPack : ShopDetails
{
    protected override bool IsLookedInto(ShopOffer offer) => offer.Rewards.Count > 1;
}

/// <summary>The daily gift, taken.</summary>
public sealed class ShopGift : Shop
{
    bool isTaken;

    public override float Duration => 2.6f;

    public override void Update(float time)
    {
        if (isTaken || time < 0.9f) return;
        isTaken = true;
        Find<ShopScreen>().Content.Elements[0].Object.GetInChildren<UIButtonText>()!.OnTapped();
    }
}

/// <summary>Far into the game: the season, an event, and what there is to wear. Then the same in German and Arabic.</summary>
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
        Find<ShopScreen>().Object.GetInChildren<ScrollView>()!.NormalizedPosition = new(0, shown == 0 ? 1 : 0.75f);
    }
}
