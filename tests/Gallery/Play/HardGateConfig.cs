using Kestrine.Game.Commands;
using Kestrine.Model.Commands;
using Kestrine.Rules.Boxes;
using Kestrine.Rules.Execution;
using Kestrine.Rules.Rewards;
using Kestrine.Rules.Shop;

namespace Gallery.Play;

/// <summary>The game as it could be configured: nobody plays on with full boxes, or they pay for it.</summary>
static class HardGateConfig
{
    /// <summary>All of this player's boxes are full.</summary>
    public static void Close(DiContainer session)
    {
        Config.GameConfig.Config.HardGateEnabled = true;
        MorvicEnvironment.IsDebug = true;
        var client = session.Resolve<IMorvicClient>()!;
        var slots = session.Resolve<CampaignGachaBoxesSystem>()!.GetActiveSlots();
        for (var slot = 0; slot < slots.Count; slot++)
            client.Execute(new Cheat_MorvicAudit(Config.GameConfig.Root) { cheat = CheatType.ForceGachaBox, value1 = (int)Config.GameConfig.GachaBoxTemplates[1].id, longvalue1 = slot });
    }

    /// <summary>An hour for 25 gems, and enough of them for four.</summary>
    public static void SellPass(DiContainer session)
    {
        var config = Config.GameConfig;
        var pass = config.ShopItems.First(static item => item.idLabel == "daily-cards");
        HardGatePassRewardTemplate hour = new(config.Root) { duration = TimeSpan.FromHours(1) };
        ((InGameCurrencyPurchasableTemplate)pass.PurchasableTemplate!).Rewards!.Rewards = [hour];
        session.Resolve<ShopSystem>()!.GetShopItemForTemplate(pass)!.ItemTO.PreCalculatedRewards = new(config.Root) { Rewards = [session.Resolve<IRewardSystem>()!.CalculateRewardTOFromTemplate(hour)!] };
        config.CampaignGachaBoxesSettings.hardGatePassShopItemList = [pass];
        config.FeatureFlags.HardGatePassShopBundleEnabled = new() { matches = [new()] };
        session.Resolve<IMorvicClient>()!.Execute(new Cheat_MorvicAudit(config.Root) { cheat = CheatType.Currency, value1 = 100, longvalue1 = config.CommonCurrencies.HardCurrency!.id });
    }
}
