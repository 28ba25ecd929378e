/*
 * Offers general tools: version and id, switches, the log, the menus' speed, and restarts. The
 * switches take their state once in Setup and write changes straight to the settings. Setup starts
 * ListABTests without waiting for it, so the text of the A/B tests is filled in later. Both
 * restart buttons end in FlushAndRestart of the base class.
 */
using System.Collections;
using Kestrine.Game.Commands;
using Kestrine.Online.RemoteConfiguration;

namespace Kestrine.Workshop.Overlay;

/// <summary>A panel with the game's version, the player's id, general switches, and buttons to restart or to skip the tutorial.</summary>
public sealed class QAOverlayInfoElement : QAOverlayElement
{
    [Inject] readonly IMorvicPlayerData playerData = null!;
    [Inject] readonly DeviceSettings deviceSettings = null!;
    [Inject] readonly LocalSaves localSaves = null!;
    /// <summary>
    /// Null if no such service is bound. Setup then says so and starts no query.
    /// </summary>
    [Inject(Optional = true)] readonly CMSABTesting? cmsAbTesting = null;

    TamberText abTests = null!;

    protected override void Setup(ToolList controls)
    {
        controls.Status($"{AppConfig.EndPointName} {AppConfig.AppVersion}\n{playerData.Clide}");
        controls.Button("Copy the player's id", () =>
        {
            Clipboard.Text = playerData.Clide ?? "";
            cheats.Say("Copied");
        });

        abTests = controls.Status(cmsAbTesting == null ? "No server, no A/B tests" : "");
        if (cmsAbTesting != null) ListABTests(cmsAbTesting);
        var asks = deviceSettings.Developer.SelectABTestsEnabled;
        controls.Toggle("Ask for A/B variants at the start", asks.Value, isOn => asks.Value = isOn);

        controls.Toggle("The game is saved", localSaves.SavesEnabled, isOn => localSaves.SavesEnabled = isOn);
        controls.Toggle("All log entries say where they come from", GameLogging.StackTraceEnabled,
            static isOn => GameLogging.StackTraceEnabled = isOn);
        controls.Button("Copy the log", () =>
        {
            Clipboard.Text = GameLogging.GetFormattedLogs();
            cheats.Say("Copied");
        });

        controls.Status("Speed of the menus. Songs are played as fast as they are.");
        var speeds = controls.Row();
        foreach (var speed in (float[])[0.1f, 0.5f, 1, 3, 10]) speeds.Button($"×{speed}", () =>
        {
            // Decided when the button is pressed: ×3 gives 3 in the menus, but 1 while the scene
            // has a GameController. OverlayOpener also resets the speed when a song is loaded.
            Time.Scale = DiSceneContext.Current is { } scene && scene && scene.Container.Resolve<GameController>() != null ? 1 : speed;
            cheats.Say($"Speed: {Time.Scale}");
        });

        controls.Button("Begin a new session", FlushAndRestart);
        controls.Button("Skip the lessons (the game restarts)", () => StartRoutine(SkipTutorial()));
    }

    /// <summary>Lists the A/B tests that the player is in.</summary>
    async void ListABTests(CMSABTesting testing)
    {
        // Nobody can await an async void method or catch what it throws, so exceptions have to be
        // handled in here.
        try
        {
            var allocations = await testing.GetAllocationsAsync(playerData.Clide ?? "", default);
            // Without allocations, the tests aren't requested at all. Otherwise a variant is
            // listed if one allocation matches both its test and its own id: test 7 with variant 2
            // reads "7/2".
            if (allocations.Length == 0) Show("No AB test");
            else testing.GetTestsForQA(running => Show(string.Join(" || ",
                from test in running.abTests ?? []
                from variant in test.variants
                where allocations.Any(allocation => allocation.abTestId == test.id && allocation.variantId == variant.id)
                select $"{test.id}/{variant.id}")));
        }
        // Logged as a warning, since an error would restart the game.
        catch (Exception e) { Logger.Warn("Can't list A/B tests:", e.Message); }

        void Show(string text)
        {
            // The answer may arrive after the panel was destroyed, so the text is checked first.
            if (abTests) abTests.SetLocalisedText(text);
        }
    }

    IEnumerator SkipTutorial()
    {
        // The restart waits until the tutorial has been skipped, so that the flush comes after
        // those changes.
        yield return cheatUtils.SkipTutorialCoroutine(true, -1, -1);
        FlushAndRestart();
    }
}
