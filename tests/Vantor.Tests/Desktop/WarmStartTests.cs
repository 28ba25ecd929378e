using Vantor.Desktop;

namespace Vantor.Tests.Desktop;

public sealed class WarmStartTests : IDisposable
{
    readonly string folder = Directory.CreateTempSubdirectory("vantor-").FullName;

    public void Dispose() => Directory.Delete(folder, true);

    [Fact]
    public void Warm_start_notes_are_kept_only_if_unchanged()
    {
        Assert.SkipWhen(Environment.ProcessorCount < 2, "With one core the runtime notes nothing.");
        var file = Path.Combine(folder, "warm-start");
        new WarmStart(folder).Dispose();
        Assert.True(AreKept());

        var notes = File.ReadAllBytes(file);
        notes[^1] ^= 1;
        File.WriteAllBytes(file, notes);
        Assert.False(AreKept());

        bool AreKept()
        {
            using WarmStart start = new(folder);
            // The notes have been checked once their seal is deleted.
            Eventually.Await(() => !File.Exists(file + ".seal"), static () => Thread.Yield());
            return File.Exists(file);
        }
    }

    [Fact]
    public void A_folder_that_is_missing_keeps_nobody_from_starting()
    {
        new WarmStart(Path.Combine(folder, "gone")).Dispose();
        Assert.Empty(Directory.GetFileSystemEntries(folder));
    }
}
