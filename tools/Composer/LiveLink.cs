using System.Net.Sockets;
using System.Text;
using Composer.Charts;
using Composer.Scores;
using Kestrine.Rules.Authoring;

namespace Composer;

/// <summary>
/// Lets the running game play a chart while it is being written: each time the score is saved, or the chart itself, the game goes on with
/// the new one.
/// </summary>
sealed class LiveLink(string folder, Difficulty difficulty) : IDisposable
{
    const int Port = 8090, FaultsAtOnce = 10;
    static readonly TimeSpan patience = TimeSpan.FromSeconds(0.5);
    static readonly TimeSpan glance = TimeSpan.FromSeconds(0.1);

    readonly string name = Path.GetFileName(Path.TrimEndingDirectorySeparator(folder));
    readonly TcpClient game = new();
    string sent = "";

    public static void Run(string folder, string difficultyName)
    {
        var difficulty = Difficulty.All.FirstOrDefault(known => known.Name == difficultyName)
            ?? throw new FormatException("There are the difficulties " + string.Join(", ", Difficulty.All.Select(static known => known.Name)));
        using LiveLink link = new(folder, difficulty);
        link.Connect();
        link.SendChart(Path.Combine(folder, "score.txt"));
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
        Send($"tn:{name}-{difficulty.Name}");
    }

    /// <summary>Until the game ends. Editors save in many ways, and all of them end in a newer file.</summary>
    void Watch()
    {
        string[] files = [Path.Combine(folder, "score.txt"), Path.Combine(folder, difficulty.Name + ".chart")];
        var seen = Array.ConvertAll(files, File.GetLastWriteTimeUtc);
        Console.WriteLine($"Playing {name}. Save its score or its {difficulty.Name}.chart to hear it.");
        while (IsHeard)
        {
            Thread.Sleep(glance);
            for (var i = 0; i < files.Length; i++)
            {
                var saved = File.GetLastWriteTimeUtc(files[i]);
                if (saved == seen[i] || !File.Exists(files[i])) continue;
                seen[i] = saved;
                SendChart(files[i]);
            }
        }
        Console.WriteLine("The game has ended.");
    }

    /// <summary>It never says anything, so what can be read is its end.</summary>
    bool IsHeard => !game.Client.Poll(0, SelectMode.SelectRead);

    void SendChart(string file)
    {
        string track;
        try
        {
            track = file.EndsWith(".chart", StringComparison.Ordinal) ? File.ReadAllText(file) : Arrange(file);
        }
        catch (Exception error) when (error is FormatException or InvalidOperationException or IOException)
        {
            Console.WriteLine(error.Message);
            return;
        }
        if (track == sent) return;
        var result = new MidiBuildResult();
        var built = new CreateBeatmapFromMidi(ImpactRule.Stage).Create(track, result);
        var faults = result.Errors ?? [.. PlayableChart.GetFaults(built.Interactions, built.Tempo)];
        foreach (var fault in faults.Take(FaultsAtOnce)) Console.WriteLine(fault);
        if (faults.Count > FaultsAtOnce) Console.WriteLine($"… and {faults.Count - FaultsAtOnce} more");
        if (!result.Success) return;
        Send("md:" + track);
        sent = track;
        Console.WriteLine($"{DateTime.Now:T} {built.Interactions.InteractionData.Length} notes");
    }

    string Arrange(string file)
    {
        var score = ScoreReader.Read(file);
        return NoteTrack.Write(score, difficulty, new ChartRule(score, difficulty).Write());
    }

    void Send(string instruction) => game.GetStream().Write(Encoding.ASCII.GetBytes($"!rs!{instruction}!re!"));

    public void Dispose() => game.Dispose();
}
