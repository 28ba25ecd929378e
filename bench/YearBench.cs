using System.Diagnostics;
using PlayerYear;

namespace Bench;

/// <summary>
/// Simulates a year of a player who plays a song a day, and opens, wins and buys things. Each command is followed by a save. The same year
/// is played five times and the fastest times count, since other processes use the machine, too.
/// </summary>
static class YearBench
{
    const int Lives = 5;

    public static void Run(string[] options)
    {
        Device.Prepare();
        List<(TimeSpan Whole, List<(TimeSpan Time, string Name)> Commands)> lives = [.. Enumerable.Range(0, Lives).Select(_ => Live())];
        var fastest = lives.MinBy(life => life.Whole);
        var commands = fastest.Commands.Select(
            (command, i) => (Time: lives.Min(life => life.Commands[i].Time), command.Name)).OrderBy(command => command.Time).ToList();
        Console.WriteLine($"{commands.Count} commands: {fastest.Whole.TotalSeconds:F1} s");
        Console.WriteLine(
            $"a command: {commands[commands.Count / 2].Time.TotalMilliseconds:F2} ms (median), at most {commands[^1].Time.TotalMilliseconds:F1} ms ({commands[^1].Name})");
    }

    static (TimeSpan Whole, List<(TimeSpan Time, string Name)> Commands) Live()
    {
        Player player = new(PlayStyle.All[0], 2);
        var start = Stopwatch.GetTimestamp();
        player.Play(365);
        return (Stopwatch.GetElapsedTime(start), player.Device.Commands);
    }
}
