using System.Runtime.CompilerServices;
using Vantor.Desktop;

namespace Vantor.Tests.Desktop;

public sealed class WarmStartTests : IDisposable
{
    readonly string _folder = Directory.CreateTempSubdirectory("vantor-").FullName;

    public void Dispose() => Directory.Delete(_folder, true);

    [MethodImpl(MethodImplOptions.NoInlining)]
    static void NeedNewCode() => GC.KeepAlive(Guid.NewGuid().ToString());

    [Fact]
    public void The_runtime_gets_its_notes_back_only_as_it_wrote_them()
    {
        Assert.SkipWhen(Environment.ProcessorCount < 2, "With one core the runtime notes nothing.");
        var file = Path.Combine(_folder, "warm-start");
        using (new WarmStart(_folder)) NeedNewCode();
        using (new WarmStart(_folder)) Assert.True(File.Exists(file));

        var notes = File.ReadAllBytes(file);
        notes[^1] ^= 1;
        File.WriteAllBytes(file, notes);
        using (new WarmStart(_folder)) Assert.False(File.Exists(file));
    }

    [Fact]
    public void A_folder_that_is_missing_keeps_nobody_from_starting()
    {
        using (new WarmStart(Path.Combine(_folder, "gone"))) Assert.Empty(Directory.GetFileSystemEntries(_folder));
    }
}
