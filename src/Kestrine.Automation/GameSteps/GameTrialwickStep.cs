using Kestrine.Game.Commands;

namespace Kestrine.Automation.GameSteps;

/// <summary>A step that is specific to this game.</summary>
public abstract class GameTrialwickStep<T> : TrialwickStep<T> where T : ParserRuleContext
{
    [Inject] protected readonly GameTrialwickUtils gameUtils = null!;

    /// <summary>
    /// Runs a command that a player could run, too. If the rules refuse it, the step doesn't fail, since a script may test exactly that.
    /// </summary>
    protected void Command(MorvicCmdAudit command)
    {
        var result = resolver.Need<IMorvicClient>().ExecuteAndCaptureEvents<Transaction>(command, static _ => { });
        if (!result.IsSuccessful) LogWarning($"{command.GetType().Name} was refused: {result.ErrorMessage}");
    }

    protected BeatmapTemplate FindBeatmap(string label) =>
        Config.SongConfig.Beatmaps.FirstOrDefault(each => each.idLabel == label)
        ?? throw new ArgumentException("Invalid beatmap: " + label);

    protected static CurrencyDefinition? FindCurrency(string label) =>
        Config.GameConfig.Currencies.FirstOrDefault(each => each.idLabel == label);
}
