using System.Text;

namespace Kestrine.Tests;

/// <summary>Starts the game as a program of its own: several copies at once, or with wrong options.</summary>
public sealed class GameProgramTests : IDisposable
{
    readonly string folder = Directory.CreateTempSubdirectory("kestrine-").FullName;

    public void Dispose() => Directory.Delete(folder, true);

    [Fact]
    public void A_players_second_game_disconnects_only_that_players_first_game()
    {
        using PeerProcess peer = new(Path.Combine(folder, "peer"));
        var options = $"--server 127.0.0.1:{peer.Port} --song glass_tides";
        string kim = Path.Combine(folder, "kim"), lou = Path.Combine(folder, "lou");
        using GameProcess first = new(kim, options), other = new(lou, options);
        first.AwaitOutput("RhythmGameIntroHUD");
        other.AwaitOutput("RhythmGameIntroHUD");
        using GameProcess second = new(kim, options);
        first.AwaitOutput("Error incident");
        second.AwaitOutput("RhythmGameIntroHUD");

        Assert.Contains("110", first.Output[first.Output.IndexOf("Error incident", StringComparison.Ordinal)..]);
        Assert.DoesNotContain("Error incident", second.Output + other.Output);
        Assert.Equal(2, Directory.GetFiles(Path.Combine(folder, "peer", "players")).Count(static file => !Path.HasExtension(file)));
        // Every ticket begins with the player's id, encoded like this.
        var ticket = Convert.ToHexString(Encoding.UTF8.GetBytes("mock-clide-"));
        foreach (var log in (string[])[first.Output, second.Output, other.Output, FileInUse.Read(Path.Combine(kim, "log.txt"))])
        {
            Assert.Contains("gameservice", log);
            Assert.DoesNotContain(ticket, log);
        }
    }

    [Fact]
    public void The_game_refuses_to_start_an_unknown_song_and_says_why()
    {
        using GameProcess game = new(dataFolder: null, "--until-drawn --song nowhere");
        Assert.Equal(1, game.AwaitEnd());
        Assert.Contains("The start has failed: There is no song called \"nowhere\".", game.Output);
    }

    [Theory]
    [InlineData("", "", "--data needs a FOLDER.")]
    [InlineData(null, "--until-drawn --link deeplinkreward:encore",
        "--until-drawn starts in a folder of its own and ends at home: leave --data, --link, --scenario, --charts and --bot out.")]
    public void Invalid_command_line_options_are_refused_with_the_reason(string? dataFolder, string moreOptions, string why)
    {
        using GameProcess game = new(dataFolder, moreOptions);
        Assert.Equal(2, game.AwaitEnd());
        Assert.Equal($"{why} What there is, ./play --help tells.", game.Output.Trim());
    }
}
