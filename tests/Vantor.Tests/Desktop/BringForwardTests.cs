using SDL;
using Vantor.Desktop;
using static SDL.SDL3;

namespace Vantor.Tests.Desktop;

/// <summary>
/// Uses SDL's dummy video driver, with a screen of 1024 by 768. The offscreen driver, which other tests use, can't move windows.
/// </summary>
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
    public void A_window_is_moved_back_to_the_screen_only_if_it_is_hardly_visible(int x, int y, int newX, int newY)
    {
        SDL_SetWindowPosition(window, x, y);
        DesktopPlatform.BringForward(window);
        SDL_GetWindowPosition(window, &x, &y);
        Assert.Equal((newX, newY), (x, y));
    }
}
