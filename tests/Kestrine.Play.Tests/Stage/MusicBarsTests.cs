using Kestrine.Game.Sound;

namespace Kestrine.Play.Tests.Stage;

public sealed class MusicBarsTests
{
    sealed class Listener : IMusicEQChangeListener
    {
        public float[] Heard = [];
        public void MusicEQChanged(EQBarData[] eqBarDataValues, float[] rawValues) { }
        public void Thread_EqDataUpdated(float[] rawValues) => Heard = [.. rawValues];
    }

    [Theory]
    [InlineData(new float[] { 1, 1 }, new float[] { 0, 1 }, new float[] { 0, 0.25f, 0.75f, 1 })]
    [InlineData(new float[] { 1, 3 }, new float[] { 0, 1 }, new float[] { 0, 0.5f, 1, 1 })]
    [InlineData(new float[] { 5 }, new float[] { 0.3f }, new float[] { 0.3f, 0.3f, 0.3f, 0.3f })]
    public void Equaliser_bars_are_interpolated_between_the_middles_of_frequency_bands(float[] widths, float[] levels, float[] bars)
    {
        EQListenerData data = new(bars.Length, widths, null);
        Listener listener = new();
        data.AddListener(listener);
        data.Thread_DataTick(levels);
        Assert.Equal(bars.Select(bar => MathF.Round(bar, 3)), listener.Heard.Select(bar => MathF.Round(bar, 3)));
        data.RemoveListener(new Listener());
        Assert.True(data.HasListeners);
    }

    [Fact]
    public void A_flat_equaliser_bar_shows_the_average_of_the_frequency_bands_that_it_covers()
    {
        EQListenerData_SimpleFlat data = new(2, [1, 3]);
        Listener listener = new();
        data.AddListener(listener);
        data.Thread_DataTick([1, 0.2f]);
        Assert.Equal([0.6f, 0.2f], listener.Heard.Select(static bar => MathF.Round(bar, 3)));
    }
}
