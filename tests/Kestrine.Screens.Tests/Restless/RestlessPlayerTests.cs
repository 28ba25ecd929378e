namespace Kestrine.Screens.Tests.Restless;

/// <summary>Faults that only show when the player presses, leaves or waits at an unusual moment.</summary>
public sealed class RestlessPlayerTests
{
    static readonly int steps = int.Parse(Environment.GetEnvironmentVariable("KESTRINE_WALK") ?? "200");
    /// <summary>
    /// The default seeds. They would detect a song that begins beneath a dialog, tickets that are sold too late, a key that plays another
    /// song than is shown, and a finger that turns a spinning prize wheel.
    /// </summary>
    static readonly int[] usual = [44, 57, 98, 141];

    /// <summary>
    /// The default seeds, or those in the variable KESTRINE_SEED, such as 17 or 10-19. KESTRINE_WALK sets the number of steps for each
    /// seed.
    /// </summary>
    public static TheoryData<int> Seeds
    {
        get
        {
            if (Environment.GetEnvironmentVariable("KESTRINE_SEED") is not { } others) return [.. usual];
            int[] ends = [.. others.Split('-').Select(int.Parse)];
            return [.. Enumerable.Range(ends[0], ends[^1] - ends[0] + 1)];
        }
    }

    /// <summary>Every fourth player is new to the game. The other players have played for some weeks, and own something.</summary>
    [Theory]
    [MemberData(nameof(Seeds))]
    public void A_restless_player_finds_no_faults_in_the_game(int seed)
    {
        Random chance = new(seed);
        var (now, save) = seed % 4 == 0 ? (new(2026, 12, 21, 10, 0, 0, DateTimeKind.Utc), null) : EveningSaves.GetEvening(seed);
        using SeededGame game = new(seed, now, save);
        _ = new TransactionCheck(game);
        _ = new ShownStateCheck(game);
        if (save != null) RandomPossessions.GiveAtStart(game, chance);
        RestlessPlayer restless = new(game, chance);
        OrdinaryPlayer ordinary = new(game);
        try
        {
            game.Open();
            if (save != null) ordinary.GoHome();
            while (game.Step < steps)
            {
                if (chance.Next(2) == 0) restless.SetOut();
                for (var moves = chance.Next(5, 45); moves > 0; moves--)
                {
                    restless.Move();
                    game.AssertNothingWrong();
                }
                ordinary.GoHome();
                game.AssertNothingWrong();
                ShownStateCheck.CheckHome();
                if (chance.Next(8) == 0) ordinary.Play();
            }
        }
        catch (Exception e) { throw new InvalidOperationException($"Seed {seed}, after step {game.Step}:\n{game.Lately}\n{e.Message}", e); }
    }
}
