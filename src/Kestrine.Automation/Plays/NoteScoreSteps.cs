/*
 * Checks one number of a single note against the value a script expects. NoteScoreStep holds the
 * whole flow: a subclass's Setup calls Read, then RunAction finds the note, gets the number from
 * Measure and logs the result under the name in Subject. A new kind of check therefore needs only
 * Setup, Subject and Measure. Errors are logged, except for a bad score point index, which throws.
 */
using Kestrine.Automation.GameSteps;

namespace Kestrine.Automation.Plays;

/// <summary>Compares a note's score, or another of its numbers, with an expected value. The script counts notes from 1.</summary>
public abstract class NoteScoreStep<T> : GameTrialwickStep<T> where T : ParserRuleContext
{
    ITrialwickValue interactionIndexValue = null!, expectedValue = null!;
    bool invertLogic;

    /// <summary>
    /// Has to be called from Setup, since RunAction uses these values without a null check. Any NOT
    /// token reverses the test.
    /// </summary>
    protected void Read(ValueContext index, ValueContext expected, ITerminalNode? not)
    {
        interactionIndexValue = ReadValue(index);
        expectedValue = ReadValue(expected);
        invertLogic = not != null;
    }

    protected abstract string Subject { get; }
    protected abstract int Measure(Interaction note);

    protected override void RunAction()
    {
        if (resolver.Resolve<GameInteractionController>() is not { } notes)
        {
            LogError("No GameInteractionController found");
            return;
        }

        // The script's note 1 is element 0. ElementAtOrDefault returns null both below and above
        // the range, so one test catches both. The message shows the index counted from 0: note 6
        // of 5 is reported as "5 / 5".
        var index = interactionIndexValue.GetIntValue() - 1;
        if (notes.Interactions.ElementAtOrDefault(index) is not { } note)
        {
            LogError(index < 0 ? "Interactions are counted from 1"
                : $"Interaction index is greater than the number of interactions in the beatmap - {index} / {notes.InteractionCount}");
            return;
        }

        var actual = Measure(note);
        var expected = expectedValue.GetIntValue();
        // Equal numbers pass without NOT and fail with it; different numbers do the reverse.
        if (actual == expected && invertLogic)
            LogError($"{Subject} is {actual}, but we were expecting it to be anything but {expected}");
        else if (actual == expected) Log($"{Subject} is what we expected it to be: {actual}");
        else if (invertLogic) Log($"{Subject} is {actual} (Which is fine as we were checking it was not {expected})");
        else LogError($"{Subject} is {actual}, but we were expecting {expected}");
    }
}

public sealed class TestInteractionTotalScoreStep : NoteScoreStep<Test_interaction_total_score_is_stepContext>
{
    protected override string Subject => "Interaction score";
    protected override void Setup(Test_interaction_total_score_is_stepContext context) =>
        Read(context.value(0), context.value(1), context.NOT());
    protected override int Measure(Interaction note) => note.Score;
}

public sealed class TestInteractionNumScorePointsIsStep : NoteScoreStep<Test_interaction_num_score_points_is_stepContext>
{
    protected override string Subject => "Num Interaction score points";
    protected override void Setup(Test_interaction_num_score_points_is_stepContext context) =>
        Read(context.value(0), context.value(1), context.NOT());
    /// <summary>
    /// Counts the score points and ignores what each is worth.
    /// </summary>
    protected override int Measure(Interaction note) => note.GetScorePoints().Length;
}

public sealed class TestInteractionScorePointIsStep : NoteScoreStep<Test_interaction_score_point_value_is_stepContext>
{
    ITrialwickValue interactionScorePointIndexValue = null!;

    /// <summary>
    /// Counted from 0 and evaluated at each use. Subject shows it as it is, so the script's point 1
    /// appears as "Interaction point 0 score".
    /// </summary>
    int Index => interactionScorePointIndexValue.GetIntValue() - 1;
    protected override string Subject => $"Interaction point {Index} score";

    protected override void Setup(Test_interaction_score_point_value_is_stepContext context)
    {
        // The script names the note, then the point, then the expected score, so the expected
        // value is the third here and not the second.
        Read(context.value(0), context.value(2), context.NOT());
        interactionScorePointIndexValue = ReadValue(context.value(1));
    }

    /// <summary>
    /// Measure has to return a number, so a bad index throws, and RunAction then makes no
    /// comparison. With 3 points, the script's 3 gives index 2, the last one, while 4 throws with
    /// "3 / 3".
    /// </summary>
    protected override int Measure(Interaction note)
    {
        var points = note.GetScorePoints();
        if (Index < 0) throw new ArgumentException("Score points are counted from 1");
        if (Index < points.Length) return points[Index].Score;
        throw new ArgumentException(
            $"Score point index is greater than the number of score points on the interaction - {Index} / {points.Length}");
    }
}
