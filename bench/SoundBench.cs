using System.Diagnostics;
using Vantor.Desktop.Sound;
using Vantor.Sound;

namespace Bench;

/// <summary>
/// Plays music and fifteen short sounds at once on the machine's device for a minute. Measures the processor time, the allocated memory,
/// and how evenly the playback position advances. With the option "gc", another thread forces garbage collections meanwhile.
/// </summary>
static class SoundBench
{
    const double Seconds = 60;

    public static void Run(string[] options)
    {
        var garbage = options is ["gc"];
        var output = new SdlSoundOutput();
        using var engine = new SoundEngine(output);
        engine.RegisterObject(1);
        Console.WriteLine($"banks: {engine.LoadBank(Read(Events))}, {engine.LoadBank(Read(Song))}");
        var music = engine.PostEvent("music", 1);
        engine.SetSwitch(SoundId.Of("song"), SoundId.Of("clicks"), 1);
        engine.PostEvent("game", 1);
        // Decodes a song in advance, as the game does before each play.
        engine.DecodeAhead(SoundId.Of("clicks"));
        var voice = SoundId.Of("voice");
        Thread.Sleep(1000);
        Console.WriteLine($"device: {output.HasDevice}");

        using var stop = new CancellationTokenSource();
        if (garbage) new Thread(() => MakeGarbage(stop.Token)) { IsBackground = true }.Start();

        var times = new double[(int)(Seconds * 1000)];
        var positions = new double[times.Length];
        var count = 0;
        double nextVoices = 0;
        var allocated = GC.GetTotalAllocatedBytes(precise: true);
        var cpu = Process.GetCurrentProcess().TotalProcessorTime;
        for (var start = Stopwatch.GetTimestamp(); count < times.Length;)
        {
            var now = Stopwatch.GetElapsedTime(start).TotalSeconds;
            if (now >= Seconds) break;
            if (now >= nextVoices)
            {
                for (var i = 0; i < 15; i++) engine.PostEvent(voice, 1);
                nextVoices += 8;
            }
            times[count] = now;
            positions[count++] = output.Heard / (double)ISoundOutput.Rate;
            engine.DispatchCallbacks();
            Thread.Sleep(16);
        }
        cpu = Process.GetCurrentProcess().TotalProcessorTime - cpu;
        allocated = GC.GetTotalAllocatedBytes(precise: true) - allocated;
        stop.Cancel();

        var errors = Errors(times.AsSpan(0, count), positions.AsSpan(0, count));
        if (garbage)
            Console.WriteLine(
                $"longest of the last collections: {GC.GetGCMemoryInfo(GCKind.FullBlocking).PauseDurations.ToArray().Max().TotalMilliseconds:F0} ms, paused {GC.GetTotalPauseDuration().TotalSeconds / Seconds:P0} of the time");
        Console.WriteLine($"processor: {cpu.TotalSeconds / Seconds:P2} of a core, allocated: {allocated} bytes");
        Console.WriteLine(
            $"position, {count} readings: 50 % within {errors[count / 2]:F2} ms, 99 % within {errors[count * 99 / 100]:F2} ms, all within {errors[^1]:F2} ms");
    }

    /// <summary>
    /// Returns how far each reading is from the straight line through all of them: the device plays evenly, so the position should grow
    /// evenly, too.
    /// </summary>
    static double[] Errors(ReadOnlySpan<double> x, ReadOnlySpan<double> y)
    {
        double meanX = 0, meanY = 0, xy = 0, xx = 0;
        for (var i = 0; i < x.Length; i++) (meanX, meanY) = (meanX + x[i] / x.Length, meanY + y[i] / x.Length);
        for (var i = 0; i < x.Length; i++) (xy, xx) = (xy + (x[i] - meanX) * (y[i] - meanY), xx + (x[i] - meanX) * (x[i] - meanX));
        var errors = new double[x.Length];
        for (var i = 0; i < x.Length; i++) errors[i] = Math.Abs(y[i] - meanY - (x[i] - meanX) * xy / xx) * 1000;
        Console.WriteLine($"pace: {xy / xx:F6} of real time");
        Array.Sort(errors);
        return errors;
    }

    static void MakeGarbage(CancellationToken stop)
    {
        var living = new object[4_000_000];
        for (var i = 0; i < living.Length; i++) living[i] = new byte[8];
        while (!stop.IsCancellationRequested)
        {
            for (var i = 0; i < 100_000; i++) living[Random.Shared.Next(living.Length)] = new byte[64];
            GC.Collect(2, GCCollectionMode.Forced, blocking: true);
            Thread.Sleep(250);
        }
        GC.KeepAlive(living);
    }

    const string Events = """
        <Bank>
          <Event name="music"><StartMusic songSwitch="song"/></Event>
          <Event name="game"><Segment name="game"/></Event>
          <Event name="voice"><Play sound="clicks" volume="-30"/></Event>
        </Bank>
        """;
    const string Song = """<Song id="clicks" bpm="120" music="clicks.ogg"><Segment name="game" from="0" to="4" loop="true"/></Song>""";

    /// <summary>Builds a sound bank from its XML description, which can use the sound files of Vantor's tests.</summary>
    static SoundBank Read(string description)
    {
        var file = Path.Combine("tests/Vantor.Tests/Sound", "bench.xml");
        File.WriteAllText(file, description);
        try { return SoundBank.Read(SoundBank.Pack(file)); }
        finally { File.Delete(file); }
    }
}
