using System.Diagnostics;
using Kestrine.Model.App;
using Kestrine.Model.Assets;
using Kestrine.Model.Languages;
using Kestrine.Model.Songs;
using Quillon.Serialisation;

namespace Bench.Records;

/// <summary>What a start pays for the game's own configuration, cold and warm.</summary>
static class ConfigBench
{
    public static void Run(string[] options)
    {
        for (var run = 1; run <= 5; run++)
        {
            var start = Stopwatch.GetTimestamp();
            var root = new TesselRoot();
            var game = new ConfigHandle<GameConfig>(root);
            var handles = new ConfigHandleBase[] { game, new ConfigHandle<SongConfig>(root), new ConfigHandle<LangConfig>(root), new ConfigHandle<AssetsConfig>(root) };
            foreach (var handle in handles)
                handle.GetData();
            var loaded = Stopwatch.GetElapsedTime(start);
            var config = game.Data;
            var resolved = config.Grades.Count(grade => grade.nameLoc is not null) + config.SongDifficulty.Count(row => row.difficultyTag is not null)
                + config.TopOfFunnelConfig.ScoreTypeNames.Count(name => name.earlyNameLoc is not null);
            Console.WriteLine($"run {run}: loaded in {loaded.TotalMilliseconds:0.00} ms, {resolved} references after {Stopwatch.GetElapsedTime(start).TotalMilliseconds:0.00} ms");
        }
    }
}
