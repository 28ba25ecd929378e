using Kestrine.Game.Sound;
using Vantor.Templates;
using Vantor.UI;

namespace Kestrine.Game.Tests.Sound;

public class AudioFocusAreaTests : SoundTest
{
    sealed class Element(string name, UIRect? area, List<string> told, bool takesDefault = false) : IAudioFocusableElement
    {
        public UIRect? AudioFocusArea => area;
        public bool TakesDefaultAudioFocus => takesDefault;
        public void HandleAudioFocusStart() => told.Add("+" + name);
        public void HandleAudioFocusEnd() => told.Add("-" + name);
    }

    /// <summary>The focus area is from 100 to 200 pixels above the bottom.</summary>
    [Fact]
    public void The_audio_focus_goes_to_the_last_element_in_the_area_or_to_the_default_element()
    {
        var screen = Template.Parse("screen", """
            <Template id="screen" size="600 800">
              <AudioFocusAreaController audioFocusRect="#Band"/>
              <Object name="Band" at="bottom" size="600 100" inset="0 100"/>
              <Object name="Low" at="bottom" size="10 10"/>
              <Object name="Touching" at="bottom" size="10 50" inset="0 200"/>
              <Object name="Tall" at="bottom" size="10 700"/>
            </Template>
            """).Instantiate();
        Frames();
        List<string> told = [];
        Element Make(string name) => new(name, screen.Find(name)!.Rect, told);
        Element low = Make("Low"), touching = Make("Touching"), tall = Make("Tall"), standing = new(
            "Default", null, told, takesDefault: true);
        var focus = screen.Get<AudioFocusAreaController>()!;

        focus.Setup([touching]);
        Frames();
        Assert.Empty(told);
        focus.SetEnabled(true);
        focus.Setup([standing, touching, tall, low]);
        Frames(3);
        focus.Setup([standing, touching, low]);
        Frames(3);
        focus.Setup([low, standing]);
        Frames(3);
        focus.SetEnabled(false);
        Frames();
        Assert.Equal(["+Tall", "-Tall", "+Touching", "-Touching", "+Default", "-Default"], told);
    }
}
