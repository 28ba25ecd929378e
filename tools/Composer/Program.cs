using System.Xml;
using Composer;

var songs = Path.Combine("content", "songs");
try
{
    if (!Directory.Exists(songs)) throw new FormatException("There is no folder content/songs here: run this from the repository's root");
    if (args is ["sounds", .. var sounds])
    {
        ComposerCommands.Sounds(sounds);
        return 0;
    }
    if (args is ["live", var played, var difficulty])
    {
        LiveLink.Run(FindSong(played), difficulty);
        return 0;
    }
    Action<string>? work = args.FirstOrDefault() switch
    {
        "render" => ComposerCommands.Render,
        "chart" => ComposerCommands.Chart,
        "picture" => ComposerCommands.Picture,
        "proofread" => ComposerCommands.Proofread,
        "time" => ComposerCommands.Time,
        "critic" => ComposerCommands.Criticise,
        "compare" => ComposerCommands.Compare,
        _ => null,
    };
    if (work == null)
    {
        Console.Error.WriteLine(
            "Usage, from the repository's root: composer render|chart|picture|proofread|time|critic|compare [song…], "
            + "or composer sounds [sound…], or composer live SONG DIFFICULTY");
        return 2;
    }
    var folders = args.Length > 1 ? args[1..].Select(FindSong) : Directory.GetDirectories(songs).Order();
    if (args[0] == "critic") Console.WriteLine(Critic.Head);
    if (args[0] == "compare") Console.WriteLine(Comparison.Head);
    foreach (var folder in folders) work(folder);
    if (args[0] == "critic") Console.WriteLine("\n" + Critic.Legend);
    if (args[0] == "compare")
    {
        Console.WriteLine("\n" + Comparison.Legend);
        ComposerCommands.CompareAll();
    }
    return 0;
}
catch (XmlException error)
{
    Console.Error.WriteLine($"{(error.SourceUri is { Length: > 0 } file ? new Uri(file).LocalPath : "song.xml")}: {error.Message}");
    return 1;
}
catch (Exception error) when (GetFirst(error) is FormatException or IOException or InvalidOperationException)
{
    Console.Error.WriteLine(GetFirst(error).Message);
    return 1;
}

// Returns the first of several errors: instruments are rendered in parallel, and often all of them fail for the same reason.
static Exception GetFirst(Exception error) => error is AggregateException several ? several.Flatten().InnerExceptions[0] : error;

string FindSong(string name) => Directory.Exists(Path.Combine(songs, name)) ? Path.Combine(songs, name)
    : throw new FormatException(
        $"There is no song \"{name}\". There are {string.Join(", ", Directory.GetDirectories(songs).Select(Path.GetFileName).Order())}");
