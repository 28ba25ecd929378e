using Kestrine.Game.Commands;
using Kestrine.Model.Commands;
using Kestrine.Rules.Boxes;
using Kestrine.Rules.Execution;

namespace Gallery.Play;

/// <summary>The game as it could be configured: nobody plays on with full boxes, or they pay for it.</summary>
static class HardGateConfig
{
    /// <summary>All of this player's boxes are full, and no pass is for sale.</summary>
    public static void Close(DiContainer session)
    {
        Config.GameConfig.Config.HardGateEnabled = true;
        Config.GameConfig.CampaignGachaBoxesSettings.hardGatePassShopItemList = [];
        FillBoxes(session);
    }

    public static void FillBoxes(DiContainer session)
    {
        MorvicEnvironment.IsDebug = true;
        var client = session.Resolve<IMorvicClient>()!;
        var slots = session.Resolve<CampaignGachaBoxesSystem>()!.GetActiveSlots();
        for (var slot = 0; slot < slots.Count; slot++)
            client.Execute(
                new Cheat_MorvicAudit(Config.GameConfig.Root)
                {
                    cheat = CheatType.ForceGachaBox, value1 = (int)Config.GameConfig.GachaBoxTemplates[1].id, longvalue1 = slot,
                });
    }

    /// <summary>An hour for 25 gems, and enough of them for four.</summary>
    public static void SellPass(DiContainer session)
    {
        var config = Config.GameConfig;
        config.CampaignGachaBoxesSettings.hardGatePassShopItemList = [config.ShopItems.First(static item => item.idLabel == "play-on")];
        session.Resolve<IMorvicClient>()!.Execute(new Cheat_MorvicAudit(
            config.Root) { cheat = CheatType.Currency, value1 = 100, longvalue1 = config.CommonCurrencies.HardCurrency!.id });
    }
}
