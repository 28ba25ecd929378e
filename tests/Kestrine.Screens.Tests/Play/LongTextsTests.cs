using System.Text.RegularExpressions;
using Vantor.Text;

namespace Kestrine.Screens.Tests.Play;

/// <summary>All texts of a play fit on its screens and stay large enough to read, in every language.</summary>
public sealed class LongTextsTests : IDisposable
{
    const float SmallestReadable = 24;

    readonly PlayScreensStage stage = new();
    readonly List<string> faults = [];

    public void Dispose()
    {
        (Lang.Language, Font.Language) = ("en", "en");
        stage.Dispose();
    }

    [Theory]
    [InlineData("en")]
    [InlineData("de")]
    [InlineData("fr")]
    [InlineData("es")]
    [InlineData("ja")]
    [InlineData("ar")]
    public void All_texts_of_a_play_fit_in_every_language(string language)
    {
        TamberLang.Init(new LangConfigHandle(stage.Config.Root, new()).Data, new MemoryPrefsStorage(), () => language);
        Font.Language = language;

        var hud = stage.Add<RhythmGameHUD>("play/rhythm_game_hud");
        hud.Show();
        hud.Object.Find("Paused")!.Active = true;
        Check(hud, "Visuals/Central/Circle/Checkpoint", "checkpoint-[0-9]");
        var feedback = stage.Add<RhythmGameAccuracyFeedback>("play/rhythm_game_accuracy_feedback_ui");
        Check(feedback, "Visuals/View/Word/Label", "score-");
        Check(feedback, "Visuals/View/Stage/Label", "checkpoint-done-");
        Check(feedback, "Visuals/View/Streak/StreakText", "accuracy-feedback-streak");
        Check(stage.Add<RhythmGameMissedUI>("play/rhythm_game_missed_ui"), "Message/Label", "gameplay-fail-");
        Assert.Empty(faults);
    }

    /// <summary>Checks every text that the label may show, and the fixed texts of its screen.</summary>
    void Check(Component screen, string path, string texts)
    {
        stage.Frames(3);
        foreach (var written in screen.GetAllInChildren<TamberText>())
            if (written.HasLocalisedKey) Check(written);
        var label = screen.Object.Find(path)!.Get<TamberText>()!;
        foreach (var text in Lang.Config.translations.Where(text => Regex.IsMatch(text.id, "^" + texts)))
        {
            label.SetLoc(text);
            Check(label);
        }
    }

    void Check(TamberText label)
    {
        Vector2 size = label.PreferredTextSize(
            label.Wrap ? label.Rect.Width : float.PositiveInfinity), room = new(label.Rect.Width + 1, label.Rect.Height + 1);
        if (label.AutoSize ? label.DrawnFontSize < SmallestReadable || label.IsTruncated : size.X > room.X || size.Y > room.Y)
            faults.Add($"{label.Object.Name}: \"{label.Text}\" at {label.DrawnFontSize}, {size} in {room}");
    }
}
