namespace Kestrine.Automation.Running;

/// <summary>
/// Creates the steps and conditions of a parsed script. Their classes name the grammar rules that they implement. If two classes name the
/// same rule, the game's own is used.
/// </summary>
public sealed class TrialwickVisitor
{
    static readonly Dictionary<Type, Type> Steps = FindClasses(typeof(TrialwickStep<>));
    static readonly Dictionary<Type, Type> Conditions = FindClasses(typeof(TrialwickConditionalStatement<>));

    [Inject] readonly DiInjector injector = null!;
    [Inject] readonly TrialwickLogger logger = null!;

    /// <summary>The current script's path below the folder "features", without extension.</summary>
    public string SourcePath { get; set; } = "";

    static Dictionary<Type, Type> FindClasses(Type kind)
    {
        Dictionary<Type, Type> found = [];
        foreach (var type in typeof(TrialwickVisitor).Assembly.GetTypes().Where(static type => !type.IsAbstract && !type.IsGenericType)
                     .OrderBy(static type => type.Name.StartsWith("Game", StringComparison.Ordinal)))
            for (var above = type.BaseType; above != null; above = above.BaseType)
                if (above.IsGenericType && above.GetGenericTypeDefinition() == kind) found[above.GetGenericArguments()[0]] = type;
        return found;
    }

    public static bool Knows(Type rule) => Steps.ContainsKey(rule) || Conditions.ContainsKey(rule);

    public TrialwickScenarioStep VisitScenario(ScenarioContext node) => (TrialwickScenarioStep)CreateStep(node);

    public TrialwickStepGroup VisitStepGroup(Step_groupContext node)
    {
        TrialwickStepGroup group = new(logger);
        foreach (var line in node.step()) group.Steps.Add(VisitStep(line));
        return group;
    }

    /// <summary>Creates a step from a line. Words such as "given" and "when" have no meaning.</summary>
    public ITrialwickStep VisitStep(StepContext node)
    {
        var kind = (ParserRuleContext?)node.trialwick_step() ?? node.game_step();
        return CreateStep((ParserRuleContext)kind.GetChild(0));
    }

    public ITrialwickStep CreateStep(ParserRuleContext node)
    {
        if (!Steps.TryGetValue(node.GetType(), out var type)) throw Unknown(node);
        var step = (ITrialwickStep)injector.CreateInstance(type);
        return logger.LogErrorsOf(step, () =>
        {
            step.SetContext(node, SourcePath);
            return step;
        });
    }

    public ITrialwickConditionalStatement VisitConditional(ConditionalContext node, ITrialwickStep parentStep)
    {
        var rule = (ParserRuleContext)node.GetChild(0).GetChild(0);
        if (!Conditions.TryGetValue(rule.GetType(), out var type)) throw Unknown(rule);
        var condition = (ITrialwickConditionalStatement)injector.CreateInstance(type);
        condition.SetContext(rule, parentStep);
        condition.SurpressWarningsAndErrors();
        return condition;
    }

    ScriptException Unknown(ParserRuleContext node) =>
        new(SourcePath, node.Start.Line, $"No step can do this yet: {node.GetContextText()}");
}
