/*
 * Keeps one calibration value in milliseconds, steps it by presses or long holds, and passes each
 * change to a text and an optional testing step. Init loads the starting value, so it has to run
 * before the player sees the set; TransitionIn then picks the reset button and waits for the
 * testing step. Presses and OnUpdate's hold timer both go through AdjustCurrentCalibration, which
 * limits the result and hands it to SetCurrentCalibrationValueMS. Nothing here writes to the
 * device settings: the screen reads the value once the player confirms, then runs Complete,
 * TransitionOut and PostCloseTidy.
 */
using System.Collections;

namespace Kestrine.Screens.Calibration;

/// <summary>Buttons that move the calibration in whole milliseconds. A dialog can have several sets of them, and shows one.</summary>
public sealed class ManualCalibrationNumericControls : Component
{
    [Inject] readonly GameConfig gameConfig = null!;
    [Inject] readonly BeatmapPlayer beatmapPlayer = null!;
    [Inject] readonly AudioInfoDataProvider audioInfoDataProvider = null!;
    [Inject] readonly DeviceProfile deviceProfile = null!;
    [Inject] readonly DeviceSettings deviceSettings = null!;
    [Inject(Optional = true)] readonly Signal<ShowPopupWithButtonsEvent>? popupSignal = null;

    [Authored] UIButton upButton = null!;
    [Authored] UIButton downButton = null!;
    [Authored] UIButton? resetButton = null;
    [Authored] UIButton? resetBluetoothButton = null;
    [Authored] TamberText? currentCalibrationValueText = null;
    [Authored] string currentCalibrationValueFormatOverride = "";
    [Authored] string currentCalibrationValuePositiveOverride = "";
    [Authored] string currentCalibrationValueNegativeOverride = "";
    [Authored] ManualCalibrationTestingStep? testingInput = null;

    int currentCalibrationValueMS, totalPressesUp, totalPressesDown;
    /// <summary>
    /// holdIncrementing turns true at the first automatic step of a hold, and tells Press to skip
    /// the tap that ends it.
    /// </summary>
    bool holdingUpBtn, holdingDownBtn, holdIncrementing;
    /// <summary>
    /// Counts down to the next automatic step; it starts at the longer initial delay and is
    /// refilled with the step interval.
    /// </summary>
    float holdingTickSecsLeft;

    /// <summary>
    /// Null without calibration settings: the value then can't be stepped, and OntoGrid returns its
    /// input unchanged.
    /// </summary>
    ManualCalibrationTestingStepSetup? Setup => gameConfig.Calibration.ManualCalibrationCommonSettings?.TestingStepSetup;
    bool IsBluetooth => audioInfoDataProvider.AudioInfoData.IsBluetooth;

    public float AutoIncrementsOnHoldAfterSecs => Setup?.AutoIncrementsOnHoldAfterSecs ?? 0;
    public float AutoIncrementsOnHoldStepSecs => Setup?.AutoIncrementsOnHoldStepSecs ?? 0;
    public int GetCurrentCalibrationValueMS() => currentCalibrationValueMS;
    public int GetTotalNumPressesUp() => totalPressesUp;
    public int GetTotalNumPressesDown() => totalPressesDown;

    protected override void OnCreated()
    {
        upButton.AddListener(() => Press(+1));
        downButton.AddListener(() => Press(-1));
        if (resetButton) resetButton.AddListener(OnResetButtonPressed);
        if (resetBluetoothButton) resetBluetoothButton.AddListener(OnResetButtonPressed);
        if (currentCalibrationValueText && Setup != null) currentCalibrationValueText.Object.Active = Setup.NumericShowCurrentValue;
        // Both times must be above 0 for holding to work. Otherwise the hold flags never get set,
        // and only single presses change the value.
        if (AutoIncrementsOnHoldAfterSecs <= 0 || AutoIncrementsOnHoldStepSecs <= 0) return;
        upButton.AddEnterListener(() => Hold(out holdingUpBtn));
        upButton.AddExitListener(() => holdingUpBtn = false);
        downButton.AddEnterListener(() => Hold(out holdingDownBtn));
        downButton.AddExitListener(() => holdingDownBtn = false);
    }

    protected override void OnEnabled()
    {
        if (beatmapPlayer.Playing) UpdateCalibrationDisplayValue(currentCalibrationValueMS);
    }

    /// <summary>Starts from the calibration of the current audio output.</summary>
    public void Init()
    {
        // The output type decides which stored value and default are used, so the screen refreshes
        // the audio info before it calls Init.
        var seconds = IsBluetooth
            ? StartFrom(
                deviceSettings.BluetoothAudioCalibrationSeconds, deviceSettings.BluetoothAudioCalibrationChangedByUser,
                deviceProfile.GetDefaultBluetoothCalibrationForDevice())
            : StartFrom(
                deviceSettings.SpeakerAudioCalibrationSeconds, deviceSettings.SpeakerAudioCalibrationChangedByUser,
                deviceProfile.GetDefaultSpeakerCalibrationForDevice());
        totalPressesUp = 0;
        totalPressesDown = 0;
        // A stored value or device default can lie between two steps, so it is aligned before it
        // becomes the starting point.
        SetCurrentCalibrationValueMS(OntoGrid(ManualCalibrationUtils.ConvertToMS(seconds), Setup));
    }

    /// <summary>
    /// The device default replaces the stored value only while the config asks for it and the
    /// player hasn't changed the calibration for this output.
    /// </summary>
    float StartFrom(PlayerPrefKeyItem<float> stored, PlayerPrefKeyItem<bool> changedByUser, float deviceDefault) =>
        gameConfig.Calibration.keepDefaultCalibrationInUI && !changedByUser.Value ? deviceDefault : stored.Value;

    /// <summary>
    /// Takes the value as given: Init aligns it and AdjustCurrentCalibration limits it beforehand.
    /// </summary>
    public void SetCurrentCalibrationValueMS(int ms)
    {
        currentCalibrationValueMS = ms;
        UpdateCalibrationDisplayValue(ms);
    }

    /// <summary>Limits a value, then rounds it to the nearest one that the buttons can reach.</summary>
    public static int OntoGrid(int ms, ManualCalibrationTestingStepSetup? setup)
    {
        // Negative values use their own step, or the positive one if theirs is below 1. With a
        // step of 10, -37 becomes -3.7 steps, rounds to -4 and gives -40. Exact halves go to the
        // even step, so -25 gives -20. A step below 1 skips the rounding, which also avoids
        // dividing by 0.
        if (setup == null) return ms;
        ms = Limit(ms, setup);
        var step = ms < 0 && setup.NumericButtonAdjustmentAmountMS >= 1
            ? setup.NumericButtonAdjustmentAmountMS : setup.NumericButtonPositiveAdjustmentAmountMS;
        return step >= 1 ? (int)MathF.Round(ms / (float)step) * step : ms;
    }

    /// <summary>
    /// The minimum is applied last, so it wins if the two limits contradict each other.
    /// </summary>
    static int Limit(int ms, ManualCalibrationTestingStepSetup setup) =>
        Math.Max(Math.Min(ms, setup.NumericMaximumValueMS), setup.NumericMinimumValueMS);

    /// <summary>
    /// Returns the value after one press of the "up" or "down" button. From a positive value, "down" leads straight back to 0: such values
    /// are for sound that is heard too early, which is rare.
    /// </summary>
    public static int Adjust(int ms, int way, ManualCalibrationTestingStepSetup setup)
    {
        // With steps of 10 below 0 and 5 above: "down" turns 30 into 0 and 0 into -10, while "up"
        // turns -20 into -10 and 0 into 5.
        var change = way < 0 && ms >= 1 ? -ms
            : way > 0 && ms >= 0 ? setup.NumericButtonPositiveAdjustmentAmountMS
            : way * setup.NumericButtonAdjustmentAmountMS;
        return Limit(ms + change, setup);
    }

    public void AdjustCurrentCalibration(int way)
    {
        if (Setup is not { } setup) return;
        var adjusted = Adjust(currentCalibrationValueMS, way, setup);
        Logger.LogCh(
            ManualCalibrationNumericScreen.Channel,
            $"Adjusting current calibration value ({currentCalibrationValueMS}) by: {adjusted - currentCalibrationValueMS}, "
            + $"new value will be: {adjusted}");
        // Counts each automatic step of a hold too, and also steps that a limit leaves without
        // effect. The screen sends these totals to analytics.
        if (way > 0) totalPressesUp++;
        else totalPressesDown++;
        SetCurrentCalibrationValueMS(adjusted);
    }

    /// <summary>Shows how late the player hears the sound, which is the negative of the stored value.</summary>
    public void UpdateCalibrationDisplayValue(int currentValueMS)
    {
        if (currentCalibrationValueText)
        {
            // A stored -120 is shown as 120; with this flag it is shown as -120, and the choice of
            // text below follows the flipped sign as well.
            if (Setup is { NumericCalibrationSignFlipped: true }) currentValueMS = -currentValueMS;
            // The sign tested here is the opposite of the displayed one, so the negative text goes
            // with a displayed 120. Zero uses neither the positive nor the negative text.
            var id = currentValueMS >= 1 && currentCalibrationValuePositiveOverride != "" ? currentCalibrationValuePositiveOverride
                : currentValueMS < 0 && currentCalibrationValueNegativeOverride != "" ? currentCalibrationValueNegativeOverride
                : currentCalibrationValueFormatOverride != "" ? currentCalibrationValueFormatOverride
                : "manual-calibration-numeric-number-format";
            // Without a translation, the text keeps what it showed before.
            if (HasText(id)) currentCalibrationValueText.SetLoc(TamberLang.GetTranslator(id).Bind("amount", -currentValueMS));
        }
        if (!testingInput) return;
        testingInput.SetPerfectBarOffset(ManualCalibrationUtils.ConvertToSeconds(currentValueMS));
        testingInput.SetPredictedCalibrationOffset(ManualCalibrationUtils.ConvertToSeconds(currentValueMS));
    }

    static bool HasText(string id) => Lang.Config.GetTranslationById(id) != null;

    // Buttons

    void Press(int way)
    {
        // The tap that ends a long press doesn't count as another step.
        if (!holdIncrementing) AdjustCurrentCalibration(way);
        // Cleared after one press, so that the next tap counts again.
        holdIncrementing = false;
    }

    /// <summary>
    /// Sets the caller's field through the out parameter. Sliding from one button to the other
    /// restarts the full initial delay.
    /// </summary>
    void Hold(out bool holding)
    {
        holding = true;
        holdIncrementing = false;
        holdingTickSecsLeft = AutoIncrementsOnHoldAfterSecs;
    }

    /// <summary>
    /// A flag left set while the dialog opens or closes would let OnUpdate keep changing the value.
    /// </summary>
    void ReleaseButtons()
    {
        holdingUpBtn = false;
        holdingDownBtn = false;
        holdIncrementing = false;
    }

    protected override void OnUpdate()
    {
        if (holdingUpBtn || holdingDownBtn) TickHold();
        // Ends a long press. If the finger was lifted on the button, Press has already run in this frame.
        else holdIncrementing = false;
        if (testingInput && beatmapPlayer.Playing) testingInput.Tick();
    }

    void TickHold()
    {
        holdingTickSecsLeft -= Time.Delta;
        if (holdingTickSecsLeft > 0) return;
        // Refilled rather than added to, so a slow frame causes one step at most. With an interval
        // of 0.1 s and frames of 0.04 s, a step comes every third frame.
        holdingTickSecsLeft = AutoIncrementsOnHoldStepSecs;
        holdIncrementing = true;
        // With both buttons held the value stays put, but the hold still counts as one, so the
        // next press is skipped.
        if (holdingUpBtn != holdingDownBtn) AdjustCurrentCalibration(holdingUpBtn ? 1 : -1);
    }

    void OnResetButtonPressed()
    {
        SetCurrentCalibrationValueMS(ManualCalibrationUtils.ConvertToMS(
            IsBluetooth ? deviceProfile.GetDefaultBluetoothCalibrationForDevice() : deviceProfile.GetDefaultSpeakerCalibrationForDevice()));
        // The warning is only for Bluetooth, and needs a translation; the value has already been
        // reset by then.
        if (!IsBluetooth || !HasText("calibration-default-bluetooth-warning")) return;
        popupSignal?.Dispatch(new()
        {
            DescriptionLoc = TamberLang.GetTranslator("calibration-default-bluetooth-warning"),
            ButtonALoc = TamberLang.GetTranslator("button-close"),
        });
    }

    // Showing and hiding

    public void Show(bool show)
    {
        // Hiding only deactivates the object; the testing step's own closing runs in
        // TransitionOut.
        Object.Active = show;
        if (show && testingInput) testingInput.Show(true);
    }

    public IEnumerator TransitionIn()
    {
        Show(true);
        ReleaseButtons();
        // Both reset buttons do the same, so one is shown at a time. The Bluetooth one needs a
        // Bluetooth output and a translated label; otherwise the plain one appears.
        var forBluetooth = resetBluetoothButton && IsBluetooth && HasText("calibration-reset-bluetooth-btn");
        if (resetBluetoothButton) resetBluetoothButton.Object.Active = forBluetooth;
        if (resetButton) resetButton.Object.Active = !forBluetooth;
        while (testingInput && !testingInput.HasShown()) yield return null;
    }

    /// <param name="quickTransitionOut">Whether the player has left the calibration without confirming a value.</param>
    public IEnumerator TransitionOut(bool quickTransitionOut)
    {
        ReleaseButtons();
        if (!testingInput) yield break;
        // The wait below has to poll the state that matches the way of closing chosen here.
        if (quickTransitionOut) testingInput.BackButtonClose();
        else testingInput.Show(false);
        while (testingInput && !(quickTransitionOut ? testingInput.HasBackButtonClosed() : testingInput.HasHidden())) yield return null;
    }

    /// <summary>
    /// The screen calls this only for a confirmed value, after storing it and before TransitionOut.
    /// </summary>
    public void Complete()
    {
        if (testingInput) testingInput.Complete();
    }

    /// <summary>
    /// Comes last, after the screen's own closing transition, whether or not a value was confirmed.
    /// </summary>
    public void PostCloseTidy()
    {
        if (testingInput) testingInput.PostCloseTidy();
    }
}
