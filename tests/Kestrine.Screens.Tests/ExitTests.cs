using Kestrine.Screens.Home;

namespace Kestrine.Screens.Tests;

/// <summary>However somebody leaves a screen, they find a home that answers.</summary>
public sealed class ExitTests : EveryScreen
{
    [Fact]
    public void No_screen_is_forgotten()
    {
        var all = typeof(PlaySongScreen).Assembly.GetTypes().Where(static type => type.IsSubclassOf(typeof(UIScreen)) && !type.IsAbstract);
        Assert.Equal(all.ToHashSet(), [.. Ways.Keys, .. Elsewhere]);
    }

    [Fact]
    public void The_back_key_leads_home()
    {
        foreach (var screen in Ways.Keys)
        {
            Open(screen);
            ComeHome();
        }
    }
}
