using System.Net.Sockets;
using System.Text;
using Composer.Charts;
using Composer.Scores;
using Kestrine.Rules.Authoring;

namespace Composer;

/// <summary>
/// Lets the running game play a chart while it is being written: each time the score is saved, or the chart itself, the game goes on with
/// the new one. When the song is over, it begins again.
/// </summary>
sealed class LiveLink(string folder, Difficulty difficulty) : IDisposable
{
    const int Port = 8090, FaultsAtOnce = 10;
    static readonly TimeSpan patience = TimeSpan.FromSeconds(0.5);
    static readonly TimeSpan glance = TimeSpan.FromSeconds(0.1);
    /// <summary>
    /// The longest time that the game needs before and after a song: to load it, and to return to the menus.
    /// </summary>
    static readonly TimeSpan around = TimeSpan.FromSeconds(8);

    readonly string name = Path.GetFileName(Path.TrimEndingDirectorySeparator(folder));
    readonly TcpClient game = new();
    string track = "";
    TimeSpan length = TimeSpan.FromMinutes(3);
    DateTime over;

    public static void Run(string folder, string difficultyName)
    {
        var difficulty = Difficulty.All.FirstOrDefault(known => known.Name == difficultyName)
            ?? throw new FormatException(
                "There are the difficulties " + string.Join(", ", Difficulty.All.Select(static known => known.Name)));
        using LiveLink link = new(folder, difficulty);
        link.Connect();
        link.Take(Path.Combine(folder, "score.txt"));
        link.Begin();
        link.Watch();
    }

    void Connect()
    {
        for (var isTold = false; !game.Connected; isTold = true)
            try
            {
                game.Connect("127.0.0.1", Port);
            }
            catch (SocketException)
            {
                if (!isTold) Console.WriteLine("Waiting for the game: ./play --charts");
                Thread.Sleep(patience);
            }
    }

    /// <summary>
    /// Starts the song, or starts it again. In the menus, the game starts the song whose name it gets. During a play, it ignores the name,
    /// and the song goes back to its start.
    /// </summary>
    void Begin()
    {
        Send($"tn:{name}-{difficulty.Name}");
        if (track.Length > 0) Send("md:" + track);
        Send("pl:0");
        over = DateTime.UtcNow + length + around;
    }

    /// <summary>
    /// Sends the song to the game whenever its author saves it, until the game ends. A save is noticed by the file's date, which
    /// every editor changes.
    /// </summary>
    void Watch()
    {
        string[] files = [Path.Combine(folder, "score.txt"), Path.Combine(folder, difficulty.Name + ".chart")];
        var seen = Array.ConvertAll(files, File.GetLastWriteTimeUtc);
        Console.WriteLine($"Playing {name}. Save its score or its {difficulty.Name}.chart to hear it.");

        while (IsHeard)
        {
            Thread.Sleep(glance);
            if (DateTime.UtcNow > over) Begin();
            for (var i = 0; i < files.Length; i++)
            {
                var saved = File.GetLastWriteTimeUtc(files[i]);
                if (saved == seen[i] || !File.Exists(files[i])) continue;
                seen[i] = saved;
                if (Take(files[i])) Send("md:" + track);
            }
        }

        Console.WriteLine("The game has ended.");
    }

    /// <summary>
    /// Whether the game is still connected. It never sends anything, so there is only something to read when the connection has ended.
    /// </summary>
    bool IsHeard => !game.Client.Poll(0, SelectMode.SelectRead);

    /// <summary>Reads a saved file. If it has mistakes, the song goes on with the previous version.</summary>
    bool Take(string file)
    {
        try
        {
            var written = file.EndsWith(".chart", StringComparison.Ordinal) ? File.ReadAllText(file) : Arrange(file);
            if (written == track) return false;

            var result = new MidiBuildResult();
            var built = new CreateBeatmapFromMidi(ImpactRule.Stage).Create(written, result);
            var faults = result.Errors ?? [.. PlayableChart.GetFaults(built.Interactions, built.Tempo)];
            foreach (var fault in faults.Take(FaultsAtOnce)) Console.WriteLine(fault);
            if (faults.Count > FaultsAtOnce) Console.WriteLine($"… and {faults.Count - FaultsAtOnce} more");
            if (!result.Success) return false;

            track = written;
            Console.WriteLine($"{DateTime.Now:T} {built.Interactions.InteractionData.Length} notes");
            return true;
        }
        catch (Exception error)
        {
            Console.WriteLine(error.Message);
            return false;
        }
    }

    string Arrange(string file)
    {
        var score = ScoreReader.Read(file);
        length = TimeSpan.FromSeconds(score.Seconds);
        return NoteTrack.Write(score, difficulty, new ChartRule(score, difficulty).Write());
    }

    void Send(string instruction) => game.GetStream().Write(Encoding.ASCII.GetBytes($"!rs!{instruction}!re!"));

    public void Dispose() => game.Dispose();
}
