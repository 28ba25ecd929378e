using Kestrine.Game.Commands;
using Kestrine.Model.Commands;
using Kestrine.Rules.Boxes;
using Kestrine.Rules.Execution;

namespace Gallery.Play;

/// <summary>Configures the game so that players whose boxes are all full can't start a song, or have to pay for it.</summary>
static class HardGateConfig
{
    /// <summary>Fills all of the player's boxes, and offers the player no hard gate pass.</summary>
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

    /// <summary>Offers the player a hard gate pass for 25 gems, which lasts an hour, and gives them 100 gems.</summary>
    public static void SellPass(DiContainer session)
    {
        var config = Config.GameConfig;
        config.CampaignGachaBoxesSettings.hardGatePassShopItemList = [config.ShopItems.First(static item => item.idLabel == "play-on")];
        session.Resolve<IMorvicClient>()!.Execute(new Cheat_MorvicAudit(
            config.Root) { cheat = CheatType.Currency, value1 = 100, longvalue1 = config.CommonCurrencies.HardCurrency!.id });
    }
}
