using Kestrine.Game.Social;
using Quillon.Serialisation;

namespace Kestrine.Game.Tests.Social;

/// <summary>Names and looks of the rivals that the game simulates.</summary>
public sealed class BotProfileTests : IDeviceFilterInfoProvider
{
    static readonly DateTime End = new(2026, 12, 24, 18, 0, 0, DateTimeKind.Utc);

    readonly TesselRoot root = new();
    readonly GameConfig config;
    readonly LiveOpsCallingCardsConfig cards;
    readonly LiveOpsProfileIconConfig icons;
    readonly LiveOpsSeasonConfig seasons;
    readonly LangConfig texts = new();

    public BotProfileTests()
    {
        (config, cards, icons, seasons) = (new(root), new(root), new(root), new(root));
        config.AddMissing();
        cards.CallingCards = [.. Enumerable.Range(1, 4).Select(id => new CallingCardTemplate(root) { id = (uint)id })];
        cards.CallingCardSettings = new(root) { StartingCallingCards = [cards.CallingCards[0]] };
        icons.LiveOpsProfileIcons = [new(root) { id = 1 }, new(root) { id = 2 }];
        icons.ProfileIconSettings = new(root) { startingProfileIcons = icons.LiveOpsProfileIcons };
        // When the showdown closes, the first season is over, but the second isn't.
        seasons.Seasons = [CreateSeason(1, End.AddDays(-1), cards.CallingCards[1]), CreateSeason(2, End.AddDays(1), cards.CallingCards[2])];
    }

    Platform IDeviceFilterInfoProvider.DevicePlatform => Platform.ANDROID;
    string? IDeviceFilterInfoProvider.EnvironmentName => "test";
    string? IDeviceFilterInfoProvider.CountryCode => null;

    LiveOpsSeasonTemplate CreateSeason(uint id, DateTime end, CallingCardTemplate card) =>
        new(root)
        {
            id = id, enabled = true, endTime = end,
            levels = [new(root) { premiumReward = new CallingCardRewardTemplate(root) { callingCard = card } }],
        };

    BotProfileGen Create(int prefixes, int suffixes)
    {
        texts.translations = [.. Parts("namegen-prefix-", "P", prefixes), .. Parts("namegen-suffix-", "S", suffixes)];
        return new(new(texts), cards, icons, seasons, new(config.Config, config.FeatureFlags, this), End);

        static IEnumerable<Translation> Parts(string stem, string text, int count) =>
            Enumerable.Range(0, count).Select(
                number => new Translation { id = stem + number, translations = [new() { key = "en", value = text + number }] });
    }

    [Fact]
    public void The_names_of_bots_do_not_depend_on_the_order_of_requests()
    {
        var (forwards, backwards) = (Create(40, 40), Create(40, 40));
        string[] names = [.. Enumerable.Range(0, 20).Select(forwards.GetBotName)];
        Assert.Equal(names, Enumerable.Range(0, 20).Reverse().Select(backwards.GetBotName).Reverse());
        Assert.All(names, name => Assert.Matches(@"^P\d+S\d+$", name));
        Assert.Equal(names.Length, names.Distinct().Count());
    }

    [Fact]
    public void Each_bot_gets_a_name_even_if_there_are_few_or_no_texts_for_names()
    {
        var few = Create(40, 3);
        Assert.All(Enumerable.Range(0, 10), index => Assert.Matches(@"^P\d+S[0-2]$", few.GetBotName(index)));
        var none = Create(0, 0);
        Assert.All(Enumerable.Range(0, 10), index => Assert.InRange(int.Parse(none.GetBotName(index)["Player".Length..]), 100, 9999));
        Assert.Equal(none.GetBotName(3), Create(0, 0).GetBotName(3));
    }

    [Theory]
    [InlineData(0, 1)]
    [InlineData(1000, 2)]
    public void Bots_use_banners_of_past_seasons_with_the_configured_probability(int chance, uint card)
    {
        var bots = Create(40, 40);
        for (var index = 0; index < 5; index++)
        {
            PlayerTO player = new(root) { clide = "bot*" + index };
            bots.PopulatePlayerTO(player, new(root) { minStars = 10, maxStars = 12, seasonCallingCardChance3dp = chance }, index);
            Assert.InRange(player.totalStars, 10, 12);
            Assert.Equal(card, player.visuals!.callingCard!.template!.id);
            Assert.InRange(player.visuals.callingCard.seasonLevel, 30, 34);
            Assert.NotNull(player.visuals.profileIcon);
        }
    }
}
