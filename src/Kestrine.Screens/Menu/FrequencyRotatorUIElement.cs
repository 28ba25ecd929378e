using Kestrine.Game.Sound;

namespace Kestrine.Screens.Menu;

/// <summary>Lets a part of the menus turn and swing with the lowest frequency band of the music.</summary>
public sealed class FrequencyRotatorUIElement : UIElement, IMusicEQChangeListener
{
    [Inject] readonly IMusicEQController musicEQController = null!;

    [Authored] int numRealSamples = 32;
    [Authored] FrequencyRangeListener fascinatorListener = null!;

    protected override void OnEnabled() => musicEQController.AddListener(numRealSamples, this);
    protected override void OnDisabled() => musicEQController.RemoveListener(numRealSamples, this);

    public void MusicEQChanged(EQBarData[] eqBarDataValues, float[] rawValues)
    {
        if (rawValues.Length > 0) fascinatorListener.UpdateValue(rawValues[0]);
    }
}
