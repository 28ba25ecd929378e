namespace Kestrine.Automation.Interface;

public sealed class LogStep : TrialwickStep<Log_stepContext>
{
    ITrialwickValue[] logValues = [];
    bool isWarning, isError;

    protected override void Setup(Log_stepContext context) =>
        (logValues, isWarning, isError) = ([.. context.value().Select(ReadValue)], context.WARNING() != null, context.ERROR() != null);

    protected override void RunAction()
    {
        var text = string.Concat<ITrialwickValue>(logValues);
        if (isError) LogError(text);
        else if (isWarning) LogWarning(text);
        else Log(text);
    }
}

public sealed class SetGameSpeedStep : TrialwickStep<Set_game_speed_stepContext>
{
    float speed;

    protected override void Setup(Set_game_speed_stepContext context)
    {
        var value = context.game_speed_value();
        speed = value.slow() != null ? 0.1f : value.fast() != null ? 10 : value.very_fast() != null ? 20 : 1;
    }

    protected override void RunAction() => Time.Scale = speed;
}

public sealed class ResetGameSpeedStep : TrialwickStep<Reset_game_speed_stepContext>
{
    protected override void RunAction() => Time.Scale = 1;
}

public sealed class ClearPlayerPrefsStep : TrialwickStep<Clear_players_prefs_stepContext>
{
    protected override void RunAction()
    {
        Prefs.DeleteAll();
        Log("Cleared Player Prefs");
    }
}

public sealed class SetPlayerPrefsStep : TrialwickStep<Set_player_prefs_stepContext>
{
    ITrialwickValue key = null!, value = null!;

    protected override void Setup(Set_player_prefs_stepContext context) => (key, value) = (ReadValue(context.value(0)), ReadValue(context.value(1)));

    protected override void RunAction()
    {
        Prefs.SetString(key.GetStringValue(), value.GetStringValue());
        Prefs.Save();
        Log($"Set Player Prefs \"{key}\" to \"{value}\"");
    }
}

/// <summary>Always fails: for whoever looks for a path.</summary>
public sealed class LogObjectChildrenStep : TrialwickStep<Log_object_children_stepContext>
{
    TrialwickObjectPath objectPath = null!;

    protected override void Setup(Log_object_children_stepContext context) => objectPath = ReadObjectPath(context.object_path());

    protected override void RunAction() => LogError(objectPath.Find() is { } found
        ? $"Children of {TrialwickObjectPath.Describe(found)}:\n{string.Join('\n', found.Children.Select(TrialwickObjectPath.Describe))}"
        : $"Cannot find object {objectPath}{objectPath.Diagnose()}");
}
