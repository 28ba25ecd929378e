using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using Vantor.Desktop;
using static SDL.SDL3;

namespace Vantor.Tests.Desktop;

public sealed unsafe class WindowResizeTests
{
    static readonly ManualResetEventSlim Held = new(), LetGo = new();
    static bool wentOn;

    /// <summary>Windows and macOS keep the window's thread for as long as that takes.</summary>
    [Fact]
    public void The_game_goes_on_while_somebody_drags_the_windows_edge()
    {
        FirstThread.SkipWhereNeeded();
        DesktopPlatform.Run(new() { Offscreen = true, Width = 144, Height = 256, DataFolder = Path.GetTempPath() }, static platform =>
        {
            SDL_RunOnMainThread(&Drag, 0, false);
            Held.Wait();
            platform.SetTextInput(true);
            platform.PlaceTextInput(new(10, 10, 1, 20));
            platform.KeepScreenAwake(false);
            LetGo.Set();
        });
        Assert.True(wentOn);
    }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static void Drag(nint _)
    {
        Held.Set();
        wentOn = LetGo.Wait(TimeSpan.FromSeconds(10));
    }
}
