using System.Runtime.CompilerServices;
using Kestrine.Game.UI.Screens;
using Vantor;
using Vantor.Platforms;
using Vantor.UI;

namespace Kestrine.Game.Tests.UI;

public sealed class BackButtonTests : IDisposable
{
    readonly HeadlessPlatform platform = new();

    public BackButtonTests() => Engine.Start(platform);

    public void Dispose()
    {
        Engine.Shutdown();
        platform.Dispose();
    }

    [Fact]
    public void Dialogs_closed_without_the_back_key_are_freed_from_memory()
    {
        AndroidBackButton button = new();
        var closed = OpenAndClose(button);
        button.AddScreen(new SceneObject("next").Add<Image>());
        // Drawing and updates may still refer to the dialog for some frames.
        for (var tries = 0; tries < 10 && closed.IsAlive; tries++)
        {
            Engine.Frame();
            GC.Collect();
        }
        Assert.False(closed.IsAlive);
        GC.KeepAlive(button);
    }

    /// <summary>
    /// Opens and closes a dialog. This is a separate method, so that no local variable of the test keeps the dialog alive.
    /// </summary>
    [MethodImpl(MethodImplOptions.NoInlining)]
    static WeakReference OpenAndClose(AndroidBackButton button)
    {
        var dialog = new SceneObject("dialog").Add<Image>();
        button.AddScreen(dialog);
        dialog.Object.Destroy();
        Engine.Frame();
        return new(dialog);
    }
}
