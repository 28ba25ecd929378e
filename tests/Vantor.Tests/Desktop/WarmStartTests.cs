using Vantor.Desktop;

namespace Vantor.Tests.Desktop;

public sealed class WarmStartTests : IDisposable
{
    readonly string folder = Directory.CreateTempSubdirectory("vantor-").FullName;

    public void Dispose() => Directory.Delete(folder, true);

    [Fact]
    public void Only_a_damaged_startup_profile_is_deleted()
    {
        Assert.SkipWhen(Environment.ProcessorCount < 2, "With one core the runtime notes nothing.");
        var file = Path.Combine(folder, "warm-start");
        new WarmStart(folder).Dispose();
        Assert.True(IsKept());

        var profile = File.ReadAllBytes(file);
        profile[^1] ^= 1;
        File.WriteAllBytes(file, profile);
        Assert.False(IsKept());

        bool IsKept()
        {
            using WarmStart start = new(folder);
            // The seal is deleted when the profile has been checked against it.
            Eventually.Await(() => !File.Exists(file + ".seal"), static () => Thread.Yield());
            return File.Exists(file);
        }
    }

    [Fact]
    public void The_game_starts_even_if_the_folder_for_the_startup_profile_is_missing()
    {
        new WarmStart(Path.Combine(folder, "gone")).Dispose();
        Assert.Empty(Directory.GetFileSystemEntries(folder));
    }
}
