using SDL;
using Vantor.Desktop;
using static SDL.SDL3;

namespace Vantor.Tests.Desktop;

public sealed unsafe class UsualDataFolderTests : IDisposable
{
    readonly string folder = Directory.CreateTempSubdirectory("vantor-").FullName;
    readonly string? home = SDL_getenv("HOME"), data = SDL_getenv("XDG_DATA_HOME");

    public void Dispose()
    {
        Set("HOME", home);
        Set("XDG_DATA_HOME", data);
        Directory.Delete(folder, true);
    }

    /// <summary>Sets an environment variable in SDL's own copy, which .NET doesn't reach.</summary>
    static void Set(string name, string? value)
    {
        if (value is null) SDL_UnsetEnvironmentVariable(SDL_GetEnvironment(), name);
        else SDL_SetEnvironmentVariable(SDL_GetEnvironment(), name, value, true);
    }

    [Theory]
    [InlineData(null, ".local/share")]
    [InlineData("", ".local/share")]
    [InlineData("mine", "mine")]
    public void The_data_folder_is_in_XDG_DATA_HOME_unless_that_is_empty(string? wish, string place)
    {
        Assert.SkipUnless(OperatingSystem.IsLinux(), "Other systems ask for no such wish.");
        Set("HOME", folder);
        Set("XDG_DATA_HOME", string.IsNullOrEmpty(wish) ? wish : Path.Combine(folder, wish));
        Assert.Equal(Path.Combine(folder, place, "Kestrine/Kestrine/"), DesktopPlatform.UsualDataFolder);
    }
}
