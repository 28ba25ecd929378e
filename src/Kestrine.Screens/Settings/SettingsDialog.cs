using System.Collections;
using Kestrine.Game.Commands;
using Kestrine.Game.Reminders;
using Kestrine.Screens.Accounts;
using Kestrine.Screens.Calibration;

namespace Kestrine.Screens.Settings;

/// <summary>
/// Shows the player's settings. Settings of the device change at once, and settings of the profile are changed by commands.
/// </summary>
public sealed class SettingsDialog : UIDialog
{
    new const string Channel = "Settings";
    /// <summary>
    /// An invisible character that sets the direction of reading. Without it, the blocks of an id after an Arabic word would appear in
    /// reverse order.
    /// </summary>
    const char LeftToRight = '\u200E';

    [Inject] readonly DeviceSettings deviceSettings = null!;
    [Inject] readonly FeatureFlags featureFlags = null!;
    [Inject] readonly IMorvicPlayerData playerData = null!;
    [Inject] readonly LangConfigHandle langConfig = null!;
    [Inject] readonly UserPlayerCustomisations userPlayerCustomisations = null!;
    [Inject] readonly IMorvicClient morvicClient = null!;
    [Inject] readonly LumoraNotificationsService reminders = null!;
    [Inject(Optional = true)] readonly IVibrator? vibrator = null;

    [Authored] SettingsDialogElement settingsElementPrefab = null!;
    [Authored] UIButton[] closeButtons = [];
    [Authored] UIButton? manualCalibrationButton = null;
    [Authored] UIButton langButton = null!;
    [Authored] TamberText langText = null!;
    [Authored] TamberText? clideeTxt = null;
    [Authored] UIButton? copyClideBtn = null;
    [Authored] FlowMotion? copiedClideAni = null;
    [Authored] SceneObject[] changeLanguageButtons = [];
    [Authored] SceneObject? accuracyTextObject = null;

    SetPlayerCustomisation_MorvicAudit? queuedAutoShuffleMorvicAudit;
    SettingsDialogElement? remindersRow;

    [Inject]
    void PostInjectInitialise()
    {
        settingsElementPrefab.Object.Active = false;
        foreach (var o in changeLanguageButtons) o.Active = TamberLang.AvailableLanguages.Count > 1;
        // There are no switches for settings that the device or the game doesn't support.
        if (vibrator != null) AddSwitch("vibrations", deviceSettings.HapticFeedback, "Haptics");
        AddSwitch("hit-sounds", deviceSettings.InteractionTouchAudioFeedback, "Hit Sounds");
        if (featureFlags.ShufflePlayAutoShuffleEnabled)
            AddSwitch(
                "auto-shuffle-options-title", userPlayerCustomisations.AutoShuffleEnabled, QueueAutoShuffle, "AutoShuffle",
                "btn-settings-auto-shuffle-info");
        AddSwitch(
            "event-tile-sfx", deviceSettings.EventTileAudio.Value, on => deviceSettings.EventTileAudio.Value = on, "Event Tile Audio",
            "btn-settings-event-tile-sfx-info");
        AddPerformanceMode();

        AddExits(closeButtons);
        if (copyClideBtn) copyClideBtn.AddListener(CopyClide);
        if (manualCalibrationButton) manualCalibrationButton.AddListener(OpenCalibration);
        langButton.AddListener(OpenLanguages);
        langText.SetLocalisedText(GetLanguageName(langConfig.Data));
        if (clideeTxt) clideeTxt.SetLoc(TamberLang.GetTranslator("settings-player-id").Bind("id", LeftToRight + Shorten(playerData.Clide)));
        GameObjectUtils.SetActiveIfExists(accuracyTextObject, featureFlags.AccuracyTextSetting);
    }

    /// <summary>Adds the switch that disables visual effects during songs, for slow devices.</summary>
    void AddPerformanceMode()
    {
        var effects = deviceSettings.Developer.Tweakable_VFX;
        AddSwitch("performance-mode", effects.Value != TweakState.FULLY_ACTIVE, on => effects.Value =
            on ? TweakState.VISUALS_DISABLED | TweakState.PROCESSING_DISABLED : TweakState.FULLY_ACTIVE, "Performance Mode");
    }

    void AddReminders()
    {
        remindersRow = AddSwitch("reminders", reminders.IsEnabled, on => coroutineRunner.StartCoroutine(Switch(on)), "Reminders");

        IEnumerator Switch(bool on)
        {
            yield return reminders.Switch(on);
            // The operating system may have refused the permission.
            if (on && remindersRow) remindersRow.Show(reminders.IsEnabled);
        }
    }

    void AddSwitch(string title, PlayerPrefKeyItem<bool> setting, string name) =>
        AddSwitch(title, setting.Value, on => setting.Value = on, name);

    SettingsDialogElement AddSwitch(string title, bool isOn, Action<bool> onChange, string name, string infoTriggerId = "")
    {
        settingsElementPrefab.Object.Active = true;
        var row = vantorFactory.InstantiateFromPrefab(settingsElementPrefab, settingsElementPrefab.Object.Parent)!;
        row.Setup(title, isOn, on =>
        {
            onChange(on);
            Logger.LogCh(Channel, on ? "Enabled" : "Disabled", name);
        }, infoTriggerId);
        settingsElementPrefab.Object.Active = false;
        return row;
    }

    static string? GetLanguageName(LangConfig config) =>
        config.languages.FirstOrDefault(static language => language.transifexId == Lang.Language) is { } current
            ? TamberLang.GetName(current) : null;

    /// <summary>Stores the player's choice until the dialog closes or the game ends. Only the last choice is sent.</summary>
    void QueueAutoShuffle(bool enabled) => queuedAutoShuffleMorvicAudit = new(Config.Root)
    {
        Data = new AutoShuffleEnabledCustomisationsAuditData(Config.Root) { enabled = enabled },
    };

    public override void Enter(Action? onTransitionComplete = null)
    {
        base.Enter(onTransitionComplete);
        SyncFacebookButton.UpdateAllOn(this);
        // The dialog is reused. Since it was last open, notifications may have become available, or the player may have allowed them on the
        // home screen.
        if (remindersRow) remindersRow.Show(reminders.IsEnabled);
        else if (reminders.IsAvailable) AddReminders();
    }

    public override void Close(Action? onComplete = null)
    {
        SendAutoShuffle();
        // The settings are saved at once, so that they aren't lost even in a power failure.
        deviceSettings.ForceSave();
        base.Close(onComplete);
    }

    protected override void OnQuit() => SendAutoShuffle();

    void SendAutoShuffle()
    {
        if (queuedAutoShuffleMorvicAudit is not { } audit) return;
        queuedAutoShuffleMorvicAudit = null;
        morvicClient.Execute(audit);
    }

    /// <summary>
    /// Returns the beginning of the player's id, which is short enough to be read aloud. The complete id can be copied to the clipboard.
    /// </summary>
    static string Shorten(string clide) => string.Join('-', clide.Split("clide-")[^1]
        .Where(char.IsAsciiHexDigit).Take(12).Chunk(4).Select(static part => new string(part).ToUpperInvariant()));

    void CopyClide()
    {
        Clipboard.Text = playerData.Clide;
        if (copiedClideAni) copiedClideAni.PlayFromStart();
    }

    void OpenCalibration()
    {
        screenManager!.RequestDialog<ManualCalibrationNumericScreen>();
        Close();
    }

    void OpenLanguages()
    {
        Close();
        screenManager!.RequestDialog<LanguageSelectDialog>();
    }
}
