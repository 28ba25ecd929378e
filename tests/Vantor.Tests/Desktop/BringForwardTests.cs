using SDL;
using Vantor.Desktop;
using static SDL.SDL3;

namespace Vantor.Tests.Desktop;

/// <summary>Uses SDL's dummy screen of 1024 by 768. Unlike the offscreen one, on which other tests draw, it moves windows.</summary>
public sealed unsafe class BringForwardTests : IDisposable
{
    readonly SDL_Window* window;

    public BringForwardTests()
    {
        SDL_SetHintWithPriority(SDL_HINT_VIDEO_DRIVER, "dummy"u8, SDL_HintPriority.SDL_HINT_OVERRIDE);
        SDL_InitSubSystem(SDL_InitFlags.SDL_INIT_VIDEO);
        window = SDL_CreateWindow("", 200, 400, 0);
    }

    public void Dispose()
    {
        SDL_DestroyWindow(window);
        SDL_QuitSubSystem(SDL_InitFlags.SDL_INIT_VIDEO);
        SDL_ResetHint(SDL_HINT_VIDEO_DRIVER);
    }

    [Theory]
    [InlineData(3000, 100, 412, 184)]
    [InlineData(1000, 100, 412, 184)]
    [InlineData(-100, 600, -100, 600)]
    public void A_window_off_the_screen_is_moved_back_and_others_stay(int x, int y, int newX, int newY)
    {
        SDL_SetWindowPosition(window, x, y);
        DesktopPlatform.BringForward(window);
        SDL_GetWindowPosition(window, &x, &y);
        Assert.Equal((newX, newY), (x, y));
    }
}
