/*
 * Checks the state of a running play and the price of continuing it, on a UserActiveRhythmGame
 * that a container builds from a bare configuration and an empty profile. The constructor binds
 * what the object needs and resolves it last; each test then calls its methods directly and
 * compares results or numeric error codes. The test class serves as the clock itself.
 */
using Quillon.Framework.Bindory;

namespace Kestrine.Rules.Tests.Play;

public class ActiveRhythmGameTests : IMorvicClock
{
    readonly GameConfig config = new();
    readonly MyProfileTO profile = new();
    readonly UserActiveRhythmGame game;
    readonly BeatmapTemplate song = new() { id = 1, idLabel = "one" }, other = new() { id = 2, idLabel = "two" };

    public ActiveRhythmGameTests()
    {
        config.AddMissing();
        config.TopOfFunnelConfig.RetryGameplayOptions =
            [new() { StarCountBeforeRetryCost = 1, Entries = [new() { HardCurrencyCost = 10, CanUseVideoAd = true },
                new() { HardCurrencyCost = 20 }, new() { HardCurrencyCost = 40 }] }];
        // A requirement that isn't set counts as met, and would make everything free.
        config.FtueConfig.freeGemSkipRequirement = new()
        {
            requirements =
            [
                new RequireAnyOf
                {
                    // The retry prices expected below are charged only if this nested, inverted
                    // requirement comes out as not met.
                    anyRequirements = [new RequireAllOf { allRequirements = [new RequireBragAvailable()], inverted = true }],
                },
            ],
        };
        DiContainer container = new();
        container.Bind<GameConfig>().FromInstance(config);
        container.Bind<MyProfileTO>().FromInstance(profile);
        container.Bind<Requirements>();
        // The execution time is fixed here, so the clock below can return a default value.
        container.Bind<IMorvicTime>().FromInstance(new MorvicTime(this) { ExecutionTimestamp = new(2026, 12, 23) });
        container.Bind<UserActiveRhythmGame>();
        game = container.Resolve<UserActiveRhythmGame>()!;
    }

    DateTime IMorvicClock.Now() => default;

    /// <summary>
    /// The intro doesn't make a play active; only a start with a unique id does. While a play is
    /// active, a second start is refused even with another id.
    /// </summary>
    [Fact]
    public void A_play_can_be_started_only_once_and_ended_only_once()
    {
        Assert.True(game.OnRhythmGameIntro(new() { song = song }).IsSuccessful);
        Assert.False(game.HasActiveGame);
        Assert.Equal(1510, game.OnRhythmGameStarted(new() { song = song }).Error);
        Assert.True(game.OnRhythmGameStarted(new() { song = song, uniqueId = "a" }).IsSuccessful);
        Assert.Equal(1506, game.OnRhythmGameStarted(new() { song = song, uniqueId = "b" }).Error);
        // The wrong song is sent twice, once for the code and once for the message. A refused end
        // leaves the play active, so the right song can still end it afterwards.
        Assert.Equal(
            (1508, "Expecting to end one but it was two"),
            (game.OnRhythamGameEnded(new() { song = other }).Error, game.OnRhythamGameEnded(new() { song = other }).ErrorMessage));
        Assert.True(game.OnRhythamGameEnded(new() { song = song }).IsSuccessful);
        Assert.Equal(1507, game.OnRhythamGameEnded(new() { song = song }).Error);
    }

    /// <summary>
    /// Retries count from 1 through the entries 10, 20 and 40. Numbers outside that range use the
    /// nearest entry, so 7 costs 40 and 0 costs 10. With fewer stars than StarCountBeforeRetryCost
    /// a retry is free and offers no ad.
    /// </summary>
    [Theory]
    [InlineData(1, 1, 10, true)]
    [InlineData(1, 3, 40, false)]
    [InlineData(2, 7, 40, false)]
    [InlineData(1, 0, 10, true)]
    [InlineData(0, 1, 0, false)]
    public void The_price_for_continuing_a_failed_play_rises_each_time(int stars, int retry, int cost, bool withAd)
    {
        Assert.Equal(cost, game.CalculateRetryCost(BeatmapVariantType.Regular, stars, retry).amount);
        Assert.Equal(withAd, game.CanUseVideoAdForRetry(BeatmapVariantType.Regular, stars, retry));
        Assert.Equal(0, game.CalculateRetryCost(BeatmapVariantType.Promode, stars, retry).amount);
    }
}
