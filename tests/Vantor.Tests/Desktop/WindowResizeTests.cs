using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using Vantor.Desktop;
using static SDL.SDL3;

namespace Vantor.Tests.Desktop;

public sealed unsafe class WindowResizeTests
{
    static readonly ManualResetEventSlim Held = new(), LetGo = new();
    static bool wentOn;

    /// <summary>Windows and macOS block the window's thread while the player drags the window's edge.</summary>
    [Fact]
    public void The_game_continues_while_the_edge_of_its_window_is_dragged()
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
