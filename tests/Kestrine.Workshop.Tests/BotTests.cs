using System.Globalization;
using Kestrine.Game.Developer;
using Kestrine.Game.UI.Screens;
using Kestrine.Screens.Shell;
using Kestrine.Screens.Tests;
using Vantor;
using Vantor.Platforms;

namespace Kestrine.Workshop.Tests;

/// <summary>A bot that plays the whole game without a window. KESTRINE_BOT_MINUTES makes it play as long.</summary>
public sealed class BotTests : IDisposable
{
    readonly HeadlessPlatform platform = new(1080, 1920);
    readonly List<string> errors = [];

    public BotTests()
    {
        DeveloperRun.Begin(typeof(Bot).Assembly);
        Engine.Start(platform);
        Time.Step = 1 / 60.0;
        Vantor.Graphics.Drawing.IsOn = false;
        Log.Written += entry =>
        {
            if (entry.Kind is LogKind.Error or LogKind.Exception or LogKind.Assert) errors.Add(entry.Message + "\n" + entry.StackTrace);
        };
    }

    public void Dispose()
    {
        Engine.Shutdown();
        platform.Dispose();
    }

    [Fact]
    public void It_plays_from_the_first_start_on()
    {
        var minutes = double.Parse(Environment.GetEnvironmentVariable("KESTRINE_BOT_MINUTES") ?? "6", CultureInfo.InvariantCulture);
        GameStart.Open();
        KestrineAutoRunner bot = new() { PlaysForever = true };
        bot.Start();
        var nextReport = 600.0;
        while (Time.Now < minutes * 60)
        {
            Engine.Frame();
            Assert.True(bot.Running && errors.Count == 0, $"After {Time.Now:F0} s and {bot.SongsPlayed} songs: {bot.Failure}\n{string.Join('\n', errors)}");
            if (Time.Now < nextReport) continue;
            nextReport += 600;
            PatienceAttribute.Begin();
            GC.Collect();
            GC.WaitForPendingFinalizers();
            TestContext.Current.TestOutputHelper?.WriteLine(
                $"{Time.Now / 60:F0} minutes: {bot.SongsPlayed} songs, {GC.GetTotalMemory(true) >> 20} MB, {SceneObject.FindAll<Component>().Length} components");
        }
        Assert.True(bot.SongsPlayed > 1);
        bot.Stop();
    }
}
