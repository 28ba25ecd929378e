using Kestrine.Rules.Giving;
using Kestrine.Screens.DeepLinks;
using Kestrine.Screens.Rewards;

namespace Gallery.Scenes;

/// <summary>The player opens a link that gives gems and a box. Then they open a link without a reward, and get a message.</summary>
public sealed class LinkPresent : Home
{
    int done;

    public override float Duration => 14;

    protected override void Prepare(DiContainer session) => RewardLinks.TryReceive("deeplinkreward:encore");

    public override void Update(float time)
    {
        if (time < 4 + done * 3) return;
        if (done++ == 0) RewardLinks.TryReceive("deeplinkreward:a-million-gems");
        foreach (var dialog in SceneObject.FindAll<PromoRewardClaimDialog>().Where(static dialog => dialog.CanClose()))
            dialog.Object.GetAllInChildren<UIButton>().First(static button => button.Name == "Claim").OnTapped();
    }
}

/// <summary>Gifts from the developers: first gems with a message, then only a message.</summary>
public sealed class Gifts : Home
{
    bool isTaken;

    public override float Duration => 10;

    protected override void Prepare(DiContainer session)
    {
        var config = Config.GameConfig;
        session.Resolve<ClaimableRewardCmds>()!.Cmd_RewardRewards([
            new(config.Root)
            {
                message = "The servers were down last night, and some of you lost a streak. We are sorry. This is for you.",
                rewards = [new CurrencyRewardTemplate(config.Root) { Currency = config.CommonCurrencies.HardCurrency, Amount = 50 }],
            },
            new(config.Root) { message = "Your report helped us to find a fault. Thank you!" },
        ]);
    }

    public override void Update(float time)
    {
        if (isTaken || time < 5
            || SceneObject.FindAll<PromoRewardClaimDialog>().FirstOrDefault(static open => open.CanClose()) is not { } dialog) return;
        isTaken = true;
        dialog.Object.GetAllInChildren<UIButton>().First(static button => button.Name == "Claim").OnTapped();
    }
}

/// <summary>A gift that can't fly to any counter on the screen, so a text announces it.</summary>
public sealed class GiftOfTaste : Home
{
    public override float Duration => 4;

    protected override void Prepare(DiContainer session)
    {
        var config = Config.GameConfig;
        CurrencyRewardTemplate change = new(config.Root) { Currency = config.CommonCurrencies.MusicPreferenceChangeCurrency, Amount = 1 };
        session.Resolve<ClaimableRewardCmds>()!.Cmd_RewardRewards([new(config.Root) { rewards = [change] }]);
    }
}

/// <summary>The reward of a link, and then the message that a link has no reward, in German, Japanese and Arabic.</summary>
public sealed class LinkInLanguages : Home
{
    static readonly string[] languages = ["de", "ja", "ar"];
    int shown;

    public override float Duration => 10;

    protected override void Prepare(DiContainer session) => Lang.Language = Vantor.Text.Font.Language = languages[0];

    public override void Update(float time)
    {
        if (time < 1 + shown * 3 || shown == languages.Length) return;
        Lang.Language = Vantor.Text.Font.Language = languages[shown++];
        AppContext.Instance.Container.Resolve<LocalisationSystem>()!.DispatchLocalisationChangedEvent();
        RewardLinks.TryReceive("deeplinkreward:none");
        if (shown == 1) RewardLinks.TryReceive("deeplinkreward:encore");
    }
}
