/*
 * Builds one reward template of each of six kinds and lays them out as a grid of two columns on a
 * dark background. The bubble is added last and is set up with the second reward and that
 * element's rectangle. Everything is created in Build, so the scene needs no Update.
 */
using Kestrine.Screens.Rewards;

namespace Gallery.Scenes;

/// <summary>Several rewards, and the bubble that explains one of them.</summary>
public sealed class RewardExplained : GalleryScene
{
    public override float Duration => 0.5f;

    public override void Build()
    {
        PlayerFixture player = new(static container => container.Bind<RewardElementTexts>().Lazy());
        var back = Interface.AddImage(player.Get<GameCanvas>().BottomLayer, "Back", 0, 0, 1080, 1920, Interface.Dark);
        var config = Config.GameConfig;
        // The order decides the place in the grid, and index 1, the box, is the reward that the
        // bubble explains.
        BaseRewardTemplate[] rewards =
        [
            new CurrencyRewardTemplate(player.Root) { Currency = config.CommonCurrencies.SoftCurrency, Amount = 500 },
            new GachaBoxRewardTemplate(player.Root) { GachaBox = config.GachaBoxTemplates[3] },
            new CardRewardTemplate(player.Root) { card = config.Cards[^1], amount = 5 },
            new BeatmapRewardTemplate(player.Root) { Beatmap = Config.SongConfig.Beatmaps[4] },
            new TrackSkinRewardTemplate(player.Root) { trackSkin = Config.LiveOpsTrackSkinConfig.LiveOpsTrackSkins[2] },
            new CallingCardRewardTemplate(player.Root) { callingCard = Config.CallingCardsConfigHandle.Data.CallingCards[2] },
        ];
        List<RewardElement> elements = [];
        for (var i = 0; i < rewards.Length; i++)
        {
            var element = Add<RewardElement>("screens/rewards/reward");
            // Columns lie at -250 and 250, and rows at 560, -40 and -640. For i = 3, i % 2 is 1
            // and i / 2 is 1, which gives (250, -40).
            element.Rect.AnchoredPosition = new(i % 2 * 500 - 250, 560 - i / 2 * 600);
            element.Setup(rewards[i]);
            elements.Add(element);
        }
        // Both indices must match, or the bubble would describe a different reward than the one it
        // is attached to.
        Add<RewardDetailsPopup>("screens/rewards/details_popup").Setup(rewards[1], elements[1].Rect);

        // Creates an instance of the template as a child of the background.
        T Add<T>(string template) where T : class =>
            player.Get<VantorFactory>().InstantiateFromPrefab<T>(Assets.Load<Template>(template)!.Original, back.Object)!;
    }
}
