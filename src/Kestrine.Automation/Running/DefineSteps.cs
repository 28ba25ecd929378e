using System.Globalization;

namespace Kestrine.Automation.Running;

/// <summary>Reads a file of constants: each of its lines is a child step.</summary>
public sealed class TrialwickConstDefinitionsStep : TrialwickStep<Const_definitionsContext>
{
    ITrialwickStep[] defineAsSteps = [];

    public override string Name => "ConstDefinitions";
    public override ITrialwickStep[] GetChildren() => defineAsSteps;
    protected override void Setup(Const_definitionsContext context) =>
        defineAsSteps = [.. context.const_definition().Select(line => visitor.CreateStep(line.define_as_step()))];

    public void RunDirect() => RunAction();

    protected override void RunAction()
    {
        logger.AddActiveParentStep(this);
        foreach (var step in defineAsSteps)
        {
            step.State = TrialwickStepState.Running;
            step.Run();
            if (step.State == TrialwickStepState.Running) step.State = TrialwickStepState.Passed;
        }
        logger.RemoveActiveParentStep(this);
    }
}

public sealed class DefineAsStep : TrialwickStep<Define_as_stepContext>
{
    TrialwickReferenceValue? token;
    ITrialwickValue value = null!;
    bool hasObject;

    protected override void Setup(Define_as_stepContext context)
    {
        token = ReadReferenceValue(context.value(0));
        value = ReadValue(context.value(1));
        hasObject = context.OBJECT() != null;
        if (!hasObject && value is TrialwickReferenceValue { ReferenceToken: var name } && name == token?.ReferenceToken)
            LogWarning($"Cannot assign token {name} to itself");
    }

    protected override void RunAction()
    {
        if (!hasObject) scenarioDefines.SetTokenValue(token, value);
        else scenarioDefines.SetTokenValue(token, new TrialwickObjectPath(value).FindActive().Select(TrialwickObjectPath.Describe));
    }
}

public sealed class DefineAsTextStep : TrialwickStep<Define_as_text_stepContext>
{
    TrialwickReferenceValue? token;
    TrialwickObjectPath objectPath = null!;

    protected override void Setup(Define_as_text_stepContext context)
    {
        token = ReadReferenceValue(context.value());
        objectPath = ReadObjectPath(context.object_path());
    }

    protected override void RunAction()
    {
        if (objectPath.GetComponent<TextLabel>(activeOnly: true) is { } label) scenarioDefines.SetTokenValue(token, label.Text);
        else LogError($"Can't find Text component at: {objectPath}.{objectPath.Diagnose(typeof(TextLabel))}");
    }
}

public sealed class DefineAsObjectCountStep : TrialwickStep<Define_as_object_countContext>
{
    TrialwickReferenceValue? token;
    TrialwickObjectPath objectPath = null!;

    protected override void Setup(Define_as_object_countContext context)
    {
        token = ReadReferenceValue(context.value());
        objectPath = ReadObjectPath(context.object_path());
    }

    protected override void RunAction()
    {
        var count = objectPath.FindActive().Count();
        Log($"Found {count} objects with the path: {objectPath}");
        scenarioDefines.SetTokenValue(token, count.ToString(CultureInfo.InvariantCulture));
    }
}

public sealed class DefineArrayFromChildrenStep : TrialwickStep<Define_array_from_children_objectsContext>
{
    TrialwickReferenceValue? token;
    ITrialwickValue value = null!;

    protected override void Setup(Define_array_from_children_objectsContext context)
    {
        token = ReadReferenceValue(context.value(0));
        value = ReadValue(context.value(1));
    }

    protected override void RunAction() => scenarioDefines.SetTokenValue(token,
        new TrialwickObjectPath(value).FindAll().SelectMany(static found => found.Children).Select(TrialwickObjectPath.Describe));
}

/// <summary>Stores a path that finds only this object, even if others have the same name.</summary>
public sealed class DefineExactPathFromPathStep : TrialwickStep<Define_exact_path_from_objectContext>
{
    TrialwickReferenceValue? token;
    TrialwickObjectPath objectPath = null!;

    protected override void Setup(Define_exact_path_from_objectContext context)
    {
        token = ReadReferenceValue(context.value());
        objectPath = ReadObjectPath(context.object_path());
    }

    protected override void RunAction()
    {
        if (objectPath.Find() is not { } found)
        {
            LogError($"Cannot find object [{objectPath}]{objectPath.Diagnose()}");
            return;
        }
        var withoutIndexes = string.Join('/', objectPath.ToString().Split('/').Select(static part => part.Split('#')[0]));
        var exact = $"{withoutIndexes}!@{found.InstanceId}";
        Log("Defining objects exact path: " + exact);
        scenarioDefines.SetTokenValue(token, exact);
    }
}

/// <summary>Stores the game's time in a variable, in milliseconds since 1970.</summary>
public sealed class GameGetDateTimeStep : TrialwickStep<Get_date_timeContext>
{
    ITrialwickValue token = null!;

    protected override void Setup(Get_date_timeContext context) => token = ReadValue(context.value());

    protected override void RunAction() => scenarioDefines.SetTokenValue(token,
        resolver.Need<Rules.Execution.KestrineTime>().Timestamp.ToUnixMs().ToString(CultureInfo.InvariantCulture));
}

public sealed class ArithmeticStep : TrialwickStep<Arithmetic_stepContext>
{
    ITrialwickValue token = null!, left = null!, right = null!;
    Arithmetic_operatorContext operation = null!;

    protected override void Setup(Arithmetic_stepContext context)
    {
        var statement = context.arithmetic_statement();
        token = ReadValue(context.value());
        left = ReadValue(statement.value(0));
        right = ReadValue(statement.value(1));
        operation = statement.arithmetic_operator();
    }

    protected override void RunAction()
    {
        var a = left.GetLongValue();
        var b = right.GetLongValue();
        // Dividing by zero gives zero, rather than ending the run.
        var result = operation.PLUS() != null ? a + b
            : operation.MINUS() != null ? a - b
            : operation.MULTIPLY() != null ? a * b
            : b switch { 0 => 0, -1 => -a, _ => a / b };
        scenarioDefines.SetTokenValue(token, result.ToString(CultureInfo.InvariantCulture));
        Log("Result: " + result);
    }
}

/// <summary>Adds one to a variable, or subtracts one.</summary>
public sealed class IterateValueStep : TrialwickStep<Iterate_value_stepContext>
{
    ITrialwickValue value = null!;
    Arithmetic_operatorContext operation = null!;

    protected override void Setup(Iterate_value_stepContext context)
    {
        value = ReadValue(context.value());
        operation = context.arithmetic_operator(0);
    }

    protected override void RunAction()
    {
        var number = value.GetLongValue();
        var result = operation.PLUS() != null ? number + 1
            : operation.MINUS() != null ? number - 1 : 0;
        scenarioDefines.SetTokenValue(value, result.ToString(CultureInfo.InvariantCulture));
    }
}
