/*
 * Changes settings and progress that affect how the game behaves during a script: device settings,
 * feature flags, language, tutorial state and console entries. Setup stores the script's values,
 * and the action validates the names among them before it uses them. Device settings are written
 * to the settings object, feature flags to the loaded configuration, and tutorial flags go through
 * a command that the game's rules can refuse. Changing the language and closing bubbles take time,
 * so those steps are coroutines that wait for the effect.
 */
using System.Collections;
using Quillon.UI.Console;

namespace Kestrine.Automation.GameSteps;

/// <summary>
/// Makes the rhythm game grade every interaction as flawless, or returns it to normal grading.
/// </summary>
public sealed class SetAllFlawlessStep : GameTrialwickStep<All_flawless_is_stepContext>
{
    bool enabled;

    protected override void Setup(All_flawless_is_stepContext context) => enabled = ReadOnOrOff(context.on_or_off());

    protected override void RunAction()
    {
        Log($"Setting All_Flawless to: {enabled}.");
        // The setting alone doesn't reach a song that is already being played, so a running
        // GameController is told as well. Without one, only the setting is written.
        resolver.Need<DeviceSettings>().Developer.DebugSettings_RhythmGameAllFlawless.Value = enabled;
        if (resolver.Resolve<GameController>() is { } play)
            play.OverrideInteractionGradingType(enabled ? InteractionGradingType.AllFlawless : InteractionGradingType.Normal);
    }
}

/// <summary>Turns one of the device's settings on or off, by its name in the code.</summary>
public sealed class SetDeviceSettingsValueStep : GameTrialwickStep<Set_device_settings_value_stepContext>
{
    ITrialwickValue deviceSettingsValueNameValue = null!;
    bool targetState;

    protected override void Setup(Set_device_settings_value_stepContext context)
    {
        deviceSettingsValueNameValue = ReadValue(context.value());
        targetState = ReadOnOrOff(context.on_or_off());
    }

    protected override void RunAction()
    {
        var settings = resolver.Need<DeviceSettings>();
        var name = deviceSettingsValueNameValue.GetStringValue();
        // Looks for the name among the device settings first and then among the developer
        // settings. A field of another type than PlayerPrefKeyItem<bool> doesn't count as found.
        if ((ReflectionHelper.GetField<PlayerPrefKeyItem<bool>>(settings, name)
                ?? ReflectionHelper.GetField<PlayerPrefKeyItem<bool>>(settings.Developer, name)) is not { } setting)
        {
            LogError($"Failed to set device setting [{name}]. Can't find value (We only support boolean values)");
            return;
        }
        Log($"Setting device setting [{name}] to {(targetState ? "On" : "Off")}");
        setting.Value = targetState;
        // The value is set all the same; the warning tells the script's author not to expect a
        // change. A name that isn't a field of DeveloperSettings gives null here and no warning.
        if (typeof(DeveloperSettings).GetField(name)?.IsDefined(typeof(HasNoEffectAttribute), inherit: false) == true)
            LogWarning($"Device setting [{name}] has no effect: nothing reads it");
    }
}

/// <summary>Sets a feature flag for this scenario only: the configuration is read anew before the next one.</summary>
public sealed class SetFeatureFlagStep : GameTrialwickStep<Set_feature_flag_stepContext>
{
    ITrialwickValue featureFlagNameValue = null!;
    bool targetState;

    protected override void Setup(Set_feature_flag_stepContext context)
    {
        featureFlagNameValue = ReadValue(context.value());
        targetState = ReadOnOrOff(context.on_or_off());
    }

    protected override void RunAction()
    {
        var config = resolver.Need<GameConfig>();
        var name = featureFlagNameValue.GetStringValue();
        var state = targetState ? "on" : "off";
        // A flag's state is a reference to a shared group, not a bool, so the group with the id
        // "on" or "off" has to exist in the configuration.
        if (Array.Find(config.FeatureFlagGroups, each => each.id == state) is not { } group)
        {
            LogError($"Failed to set feature flag [{name}]. Can't find target state {state}");
            return;
        }
        // Checked before the write, so that a misspelt name, or a property of another type, is
        // reported instead of being passed to SetProperty.
        if (!IsFlag(name))
        {
            LogError($"Failed to set feature flag [{name}]. There is none of that name");
            return;
        }

        Log($"Setting feature flag [{name}] to {group.id}");
        ReflectionHelper.SetProperty(config.FeatureFlags, name, group);
    }

    /// <summary>
    /// A flag is a property of FeatureFlagsConfig whose type is exactly FeatureFlagGroup. The
    /// setting and the reading step share this test, so they accept the same names.
    /// </summary>
    public static bool IsFlag(string name) =>
        ReflectionHelper.GetPropertyInfo(typeof(FeatureFlagsConfig), name)?.PropertyType == typeof(FeatureFlagGroup);
}

/// <summary>
/// Stores a feature flag's state in a variable, as the id of its group, such as "on" or "off".
/// </summary>
public sealed class GetFeatureFlagValueStep : GameTrialwickStep<Get_feature_flag_stepContext>
{
    TrialwickReferenceValue? variableToSet;
    ITrialwickValue featureFlagNameValue = null!;

    protected override void Setup(Get_feature_flag_stepContext context)
    {
        variableToSet = ReadReferenceValue(context.value(0));
        featureFlagNameValue = ReadValue(context.value(1));
    }

    protected override void RunAction()
    {
        var name = featureFlagNameValue.GetStringValue();
        var state = "";
        if (SetFeatureFlagStep.IsFlag(name))
        {
            // A feature flag that the configuration doesn't name is off.
            state = ReflectionHelper.GetProperty<FeatureFlagGroup>(resolver.Need<GameConfig>().FeatureFlags, name)?.id ?? "off";
            Log($"Setting value of feature flag [{name}] ({state}) to variable: {variableToSet?.ReferenceToken}");
        }
        else LogError($"Failed to find or get value of feature flag [{name}].");
        // Runs for an unknown flag too, so the variable then holds an empty text and not a value
        // left from an earlier step.
        scenarioDefines.SetTokenValue(variableToSet, state);
    }
}

/// <summary>Restarts the game in another language.</summary>
public sealed class SetLanguageStep : GameTrialwickStep<Set_language_stepContext>
{
    ITrialwickValue languageIdValue = null!;

    protected override void Setup(Set_language_stepContext context) => languageIdValue = ReadValue(context.value());

    protected override IEnumerator? RunCoroutineAction()
    {
        var id = languageIdValue.GetStringValue();
        // An unknown language is refused here, because the wait below needs a session change that
        // only a language switch brings about.
        if (!Config.LangConfig.languages.Any(language => language.id == id))
        {
            LogError("Invalid language: " + id);
            yield break;
        }
        Log($"Setting language to: {id}.");
        // Must be read before the language is set: the wait recognises the restart by a session
        // that differs from this one.
        var session = SessionContext.Current;
        resolver.Need<LocalisationSystem>().SetNewLanguage(id);
        // A session object alone isn't enough; it must also test as true and be another one than
        // before.
        yield return WaitUntil(() => SessionContext.Current is { } next && next && next != session);
        yield return Wait(1);
    }
}

/// <summary>Sets a flag of the player's tutorial progress, by its number.</summary>
public sealed class TrialwickSetFtueFlag : GameTrialwickStep<Set_ftue_flagContext>
{
    ITrialwickValue ftueFlagId = null!, ftueFlagBool = null!;

    protected override void Setup(Set_ftue_flagContext context)
    {
        ftueFlagId = ReadValue(context.value(0));
        ftueFlagBool = ReadValue(context.value(1));
    }

    protected override void RunAction()
    {
        var config = resolver.Need<GameConfig>();
        var id = ftueFlagId.GetLongValue();
        // Only the number 1 sets the flag; 0 and any other number clear it. Command logs a refusal
        // as a warning, so the step doesn't fail because of it.
        Command(new SetFtueFlag_MorvicAudit(config.Root)
        {
            Flag = Array.Find(config.FtueFlags, flag => flag.id == id), Value = ftueFlagBool.GetLongValue() == 1,
        });
    }
}

/// <summary>Closes all tutorial bubbles.</summary>
public sealed class CloseAllFtueStep : GameTrialwickStep<Close_all_ftue_stepContext>
{
    protected override IEnumerator? RunCoroutineAction()
    {
        var bubbles = ObjectFinderUtils.FindObjects<Screens.Tutorials.TutorialPopupBubbleUi>(ObjectFinderSearchType.ActiveOnly);
        // Counted before the first TryClose, since a bubble may report back at once. Each callback
        // lowers the count, and the wait ends at 0, which is immediately if no bubble was open.
        var open = bubbles.Count;
        foreach (var bubble in bubbles) bubble.TryClose(() => open--);
        return WaitUntil(() => open == 0);
    }
}

/// <summary>Activates an entry of the console's menu, such as "Bot/Stop".</summary>
public sealed class UseCheatStep : GameTrialwickStep<Use_cheat_stepContext>
{
    ITrialwickValue cheatValue = null!;

    protected override void Setup(Use_cheat_stepContext context) => cheatValue = ReadValue(context.value());

    protected override void RunAction()
    {
        var path = cheatValue.GetStringValue();
        // ActivateMenu also returns false when there is no console, so the error message tells
        // that case from an unknown entry.
        if (ZephConsole.ActivateMenu(path)) Log("Cheat: " + path);
        else LogError(ZephConsole.Exists ? "The console has no entry " + path : "There is no console");
    }
}
