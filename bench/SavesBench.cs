/*
 * Checks SafeFile from two sides: how fast it writes, and what is left when the writing process
 * dies. Started with "forever" and a path, the program is the process to be killed, and
 * SaveForever writes numbered profiles and prints each number. Otherwise Run times a hundred saves
 * and calls KillOnce from eight threads at most, which starts this same program in the other mode,
 * kills it and judges the file.
 */
using System.Diagnostics;
using Kestrine.Model.Player;
using Quillon.Serialisation;
using Vantor;

/// <summary>
/// Measures how long a save takes. Then kills a process a thousand times while it saves a player, and checks the file that is left.
/// </summary>
static class SavesBench
{
    const int Kills = 1000, AtOnce = 8;

    public static void Run(string[] options)
    {
        if (options is ["forever", var path])
        {
            SaveForever(path);
            return;
        }
        var folder = Directory.CreateTempSubdirectory("kestrine-saves-").FullName;
        TimeSaves(Path.Combine(folder, "timed"));
        var outcomes = new Dictionary<string, int>();
        Parallel.For(0, Kills, new ParallelOptions { MaxDegreeOfParallelism = AtOnce }, kill =>
        {
            // Each kill has its own file and its own seed, so its delay doesn't depend on which
            // thread runs it.
            var outcome = KillOnce(Path.Combine(folder, $"save{kill}"), new Random(kill));
            // The dictionary isn't made for several threads, and the count is read and written in
            // two steps.
            lock (outcomes) outcomes[outcome] = outcomes.GetValueOrDefault(outcome) + 1;
        });
        Directory.Delete(folder, recursive: true);
        foreach (var (outcome, count) in outcomes) Console.WriteLine($"{count} of {Kills}: {outcome}");
    }

    static void TimeSaves(string path)
    {
        var bytes = new byte[300_000];
        double[] times = [.. Enumerable.Range(0, 100).Select(_ =>
        {
            var start = Stopwatch.GetTimestamp();
            SafeFile.Write(path, bytes);
            return Stopwatch.GetElapsedTime(start).TotalMilliseconds;
        }).Order()];
        Console.WriteLine($"a flushed save of 300 KB: {times[50]:F1} ms (median), {times[98]:F1} ms (99 %)");
    }

    /// <summary>
    /// Compares the file with the last number the process printed. After 7, a file with 6 has lost
    /// a save that was reported, 7 to 9 are accepted, and 10 is another state.
    /// </summary>
    static string KillOnce(string path, Random random)
    {
        ProcessStartInfo start = new(Environment.ProcessPath!) { RedirectStandardOutput = true };
        // Under the dotnet host, the process path is the host's, which needs the assembly as its
        // first argument.
        if (Path.GetFileNameWithoutExtension(Environment.ProcessPath) == "dotnet")
            start.ArgumentList.Add(typeof(SavesBench).Assembly.Location);
        foreach (var argument in new[] { "saves", "forever", path }) start.ArgumentList.Add(argument);
        using var saving = Process.Start(start)!;
        // Waits for the first number, so that at least one save is complete before the kill.
        var saved = int.Parse(saving.StandardOutput.ReadLine()!);
        Thread.Sleep(random.Next(1, 40));
        saving.Kill();
        // Numbers printed before the kill may still wait in the pipe. The last one counts, and a
        // line that isn't a number is skipped.
        while (saving.StandardOutput.ReadLine() is { } line)
            if (int.TryParse(line, out var last)) saved = last;
        saving.WaitForExit();

        var profile = SafeFile.Read(path, bytes => ProtoItem.FromBytes<MyProfileTO>(bytes));
        if (profile == null) return "the player is lost";
        if (profile.nameUid != int.Parse(profile.name)) return "the profile is torn";
        // The process may have died between saving and printing the number.
        return profile.nameUid < saved
            ? "a save that was told is gone" : profile.nameUid <= saved + 2 ? "the state before or after" : "another state";
    }

    static void SaveForever(string path)
    {
        MyProfileTO profile = new()
        {
            transactions = new() { unseenTransactions = [.. Enumerable.Range(0, 4000).Select(uid => new TransactionTO { uid = uid })] },
        };
        for (var save = 1; ; save++)
        {
            // The save's number stands in the first and the last field of the file. If they differ later, the file mixes two saves.
            (profile.name, profile.nameUid) = (save.ToString(), save);
            // The number is printed after the write has returned, so a printed number stands for a
            // finished save.
            SafeFile.Write(path, profile.ToBytes());
            Console.WriteLine(save);
        }
    }
}
