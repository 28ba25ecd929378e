using Composer;

string songs = Path.Combine("content", "songs");
string[] chosen = args.Length > 1 ? args[1..] : Directory.Exists(songs) ? [.. Directory.GetDirectories(songs).Select(d => Path.GetFileName(d)!).Order()] : [];
try
{
    if (args is ["sounds"])
    {
        Workshop.Sounds();
        return 0;
    }
    Action<string>? work = args.FirstOrDefault() switch
    {
        "render" => Workshop.Render,
        "chart" => Workshop.Chart,
        "picture" => Workshop.Picture,
        "proofread" => Workshop.Proofread,
        _ => null,
    };
    if (work == null)
    {
        Console.Error.WriteLine("Usage, from the repository's root: composer render|chart|picture|proofread [song…], or composer sounds");
        return 2;
    }
    foreach (string song in chosen) work(Path.Combine(songs, song));
    return 0;
}
catch (Exception error) when (error is FormatException or IOException or InvalidOperationException)
{
    Console.Error.WriteLine(error.Message);
    return 1;
}
