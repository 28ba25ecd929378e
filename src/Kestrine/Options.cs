using System.Diagnostics.CodeAnalysis;

namespace Kestrine;

/// <summary>The options of the command line.</summary>
sealed class Options
{
    /// <summary>Each option, the value that follows it, and what it does.</summary>
    static readonly (string Name, string? Value, string Help)[] all =
    [
        ("--headless", null, "without a window; the game runs until it is stopped"),
        ("--one-thread", null, "window events and the game share a thread, for systems that insist on it"),
        ("--song", "NAME", "straight into a song"),
        ("--dev", null, "with the tools of those who make the game, and results of their own"),
        ("--charts", null, "the same, and a list of all songs instead of home"),
        ("--from-network", null, "lets other machines write charts too; without it, only this one can"),
        ("--bot", null, "the same as --dev, and a bot plays until you stop it; with an empty data folder as a new player"),
        ("--scenario", "NAME", """
            plays a script of tests/Scenarios, first_hour.FirstSong for example, or all of a configuration, as a new player:
            0 when they passed. TRIALWICK_CONFIG=NAME does the same for machines
            """),
        ("--data", "FOLDER", "keeps results and settings there"),
        ("--server", "PLACE", "the player lives on a server, at HOST:PORT; \"mock\" pretends that there is one"),
        ("--link", "LINK", "takes what a link like deeplinkreward:NAME promises"),
        ("--quality", "NAME", "draws like a weaker machine: Default, medium or low"),
        ("--until-drawn", null, """
            starts as a new player, and ends at home or in the song: 0 when nothing complained on the way.
            Otherwise it says what is wrong, after two minutes at the latest
            """),
        ("--help", null, "shows this"),
    ];

    readonly Dictionary<string, string> given = [];

    public static string Help =>
        "Kestrine [OPTION…]\n" + string.Join('\n', all.Select(static o =>
            $"{o.Name + " " + o.Value,-17}{o.Help.ReplaceLineEndings("\n" + new string(' ', 17))}"));

    public bool this[string name] => given.ContainsKey(name);

    /// <summary>Returns an option's value, or null if the option wasn't given.</summary>
    public string? ValueOf(string name) => given.GetValueOrDefault(name);

    public static bool TryRead(string[] args, [NotNullWhen(true)] out Options? options, [NotNullWhen(false)] out string? fault)
    {
        options = null;
        fault = null;
        Options read = new();
        for (var i = 0; i < args.Length; i++)
        {
            var (name, value, _) = all.FirstOrDefault(o => o.Name == args[i]);
            if (name is null) fault = $"There is no option {args[i]}.";
            else if (value is not null && string.IsNullOrEmpty(args.ElementAtOrDefault(i + 1))) fault = $"{name} needs a {value}.";
            if (fault is not null) return false;
            read.given[name!] = value is null ? "" : args[++i];
        }
        options = read;
        return true;
    }
}
