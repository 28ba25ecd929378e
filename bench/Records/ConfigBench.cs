/*
 * Times two ways of getting configuration into memory and prints a line for each of five runs. Run
 * reads the game's content once, then LoadOwn loads four databases through handles on one root.
 * After that, Fill builds a large configuration by reflection, and LoadFull decodes its bytes five
 * times. Both loaders also read reference properties after the load, to show what following
 * references costs.
 */
using System.Diagnostics;
using Kestrine.Model.App;
using Kestrine.Model.Assets;
using Kestrine.Model.Languages;
using Kestrine.Model.Songs;
using Quillon.Serialisation;

namespace Bench.Records;

/// <summary>Measures how long a start takes to load the configuration: the game's own, and one with 500 rows in each table.</summary>
static class ConfigBench
{
    const int Rows = 500;

    public static void Run(string[] options)
    {
        Kestrine.Game.Configuration.Config.ReadFromContent();
        for (var run = 1; run <= 5; run++)
            LoadOwn(run);
        var bytes = Fill();
        for (var run = 1; run <= 5; run++)
            LoadFull(run, bytes);
    }

    static void LoadOwn(int run)
    {
        var start = Stopwatch.GetTimestamp();
        // A new root and new handles in each run keep a later run from using handles that already
        // hold their data.
        var root = new TesselRoot();
        var game = new ConfigHandle<GameConfig>(root);
        var handles = new ConfigHandleBase[]
        {
            game, new ConfigHandle<SongConfig>(root), new ConfigHandle<LangConfig>(root), new ConfigHandle<AssetsConfig>(root),
        };
        foreach (var handle in handles)
            handle.GetData();
        var loaded = Stopwatch.GetElapsedTime(start);
        var config = game.Data;
        // Counting reads the reference properties, so the lookups take place. A reference that
        // gives null is left out of the count and doesn't stop the run.
        var resolved = config.Grades.Count(grade => grade.nameLoc is not null)
            + config.SongDifficulty.Count(row => row.difficultyTag is not null)
            + config.TopOfFunnelConfig.ScoreTypeNames.Count(name => name.earlyNameLoc is not null);
        // Both times here run from the same start, so the second includes the load.
        Console.WriteLine(
            $"own {run}: loaded in {loaded.TotalMilliseconds:0.00} ms, {resolved} references after {Stopwatch.GetElapsedTime(start).TotalMilliseconds:0.00} ms");
    }

    static void LoadFull(int run, byte[] bytes)
    {
        var start = Stopwatch.GetTimestamp();
        var config = ProtoItem.FromBytes<GameConfig>(bytes, new());
        var loaded = Stopwatch.GetElapsedTime(start);
        // The clock starts again, so unlike in LoadOwn the second time leaves out the load.
        start = Stopwatch.GetTimestamp();
        // The spreads run the lazy queries at once, within the measured time. With 500 rows in
        // each of the three tables, the array gets 500 * 3 + 500 + 500 = 2,500 entries.
        object?[] resolved =
        [
            .. config.ShopItems.SelectMany(item => new object?[] { item.ShopCategory, item.ItemVisual, item.PurchasableTemplate }),
            .. config.Badges.Select(badge => badge.ColourScheme), .. config.Venues.Select(venue => venue.badge),
        ];
        if (resolved.Contains(null))
            throw new InvalidOperationException("A reference wasn't found");
        Console.WriteLine(
            $"full {run}: {bytes.Length / 1024} KB loaded in {loaded.TotalMilliseconds:0.0} ms, {resolved.Length} references resolved in {Stopwatch.GetElapsedTime(start).TotalMilliseconds:0.00} ms");
    }

    /// <summary>
    /// Creates a configuration in which every number and text is set, and each row refers to the rows with the same number in other tables.
    /// </summary>
    static byte[] Fill()
    {
        var config = new GameConfig(new TesselRoot());
        // Reflection finds the tables by their attribute, so a new table joins in without a change
        // here. Its field must be an array, and its rows need a constructor without parameters.
        foreach (var table in typeof(GameConfig).GetFields().Where(field => field.IsDefined(typeof(TableAttribute), false)))
        {
            var type = table.FieldType.GetElementType()!;
            var rows = Array.CreateInstance(type, Rows);
            for (var i = 0; i < Rows; i++)
            {
                var row = Activator.CreateInstance(type)!;
                // All uint fields of a row get the same number, ids and references alike, which
                // makes rows of different tables match: row 0 gets 1 and row 499 gets 500, so zero
                // doesn't occur. Fields of other types than these keep what the constructor gave
                // them.
                foreach (var field in type.GetFields().Where(field => !field.IsStatic))
                    if (field.FieldType == typeof(string))
                        field.SetValue(row, "row-" + i);
                    else if (field.FieldType == typeof(uint) || field.FieldType == typeof(uint?))
                        field.SetValue(row, (uint)i + 1);
                    else if (field.FieldType == typeof(int))
                        field.SetValue(row, i);
                rows.SetValue(row, i);
            }
            table.SetValue(config, rows);
        }
        return config.ToBytes();
    }
}
