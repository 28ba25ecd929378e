/*
 * Checks how a toggle with several states shows objects and plays sequencers as its states change.
 * The constructor makes a fresh copy of one template for each test; the test then switches states
 * by name or index, lets frames pass, and looks at which objects are active and how far the
 * animated one has moved. Frames stand for time: twenty outlast the 0.25 s animation, while five
 * end in the middle of it. Tests that need other states parse their own template.
 */
using Quillon.UI.Animation;
using Vantor;
using Vantor.Templates;

namespace Quillon.UI.Tests.Animation;

public sealed class TestTabState : FlowMultiToggle
{
    /// <summary>
    /// The order of the members sets the index of each state: Selected is 0 and Locked is 1, so
    /// tab[1] and tab["Locked"] are the same state.
    /// </summary>
    public enum Kinds { Selected, Locked }
    protected override Type? GetFixedEnumType() => typeof(Kinds);
}

public sealed class MultiToggleTests : EngineTest
{
    /// <summary>
    /// Selected is left out and Gone is no member of Kinds, so the first test can show that the
    /// enum alone decides which states exist.
    /// </summary>
    const string Tab = """
        <Template id="test/tab">
          <TestTabState>
            <State name="Locked" sequencer="#Lock" activeWhileOn="#Chain #Glow" activeWhileOff="#Label"/>
            <State name="Gone"/>
          </TestTabState>
          <Object name="Lock"><TestSequencer><Step Target="#Chain" Duration="0.25"><TestMove To="4"/></Step></TestSequencer></Object>
          <Object name="Chain"/><Object name="Glow"/><Object name="Label"/>
        </Template>
        """;

    readonly TestTabState tab;
    readonly SceneObject chain, label;

    public MultiToggleTests()
    {
        var copy = Template.Parse("test/tab", Tab).Instantiate();
        tab = copy.Get<TestTabState>()!;
        (chain, label) = (copy.Find("Chain")!, copy.Find("Label")!);
    }

    [Fact]
    public void A_toggle_has_a_state_with_its_own_settings_for_each_enum_member()
    {
        Assert.Equal(["Selected", "Locked"], tab.States.Select(s => s.Name));
        Assert.Equal(3, tab.States[1].ActiveWhileOn.Count + tab.States[1].ActiveWhileOff.Count);
        // The template gives the sequencer no activation. It has to be Never, so that the
        // sequencer plays when its state changes and not by itself.
        Assert.Equal(ActivationTriggers.Never, tab.States[1].Sequencer!.Settings.Activation);
        // Setting an unknown name does nothing, and it reads as false, as do the indices just
        // outside the range 0 to 1.
        tab["Missing"] = true;
        Assert.False(tab["Missing"] || tab[-1] || tab[2]);
    }

    [Fact]
    public void The_objects_of_both_states_are_shown_during_a_switch()
    {
        Assert.True(!chain.Active && label.Active);
        tab["Locked"] = true;
        // Nothing is hidden until the animation ends, so the objects for on and for off overlap
        // here.
        Assert.True(tab.IsTransitioning("Locked") && chain.Active && label.Active);
        Frames(20);
        Assert.True(!tab.IsTransitioning(1) && chain.Active && !label.Active);
        Assert.Equal(4, chain.LocalPosition.X);
        tab[1] = false;
        // The way back is animated too. Five frames are not enough for it, so both objects are
        // still shown.
        Frames(5);
        Assert.True(chain.Active && label.Active);
        Frames(20);
        Assert.True(!chain.Active && label.Active);
        Assert.Equal(0, chain.LocalPosition.X);
    }

    [Fact]
    public void An_animation_returns_to_its_start_if_its_state_is_switched_off_meanwhile()
    {
        tab["Locked"] = true;
        Frames(5);
        // Only about a third of the animation has played by now. It has to run back from there,
        // and the objects have to end as they were before the first switch.
        tab["Locked"] = false;
        Frames(20);
        Assert.True(!chain.Active && label.Active && chain.LocalPosition.X == 0);
    }

    [Fact]
    public void A_skipped_animation_jumps_to_its_end_but_hides_objects_only_in_the_next_frame()
    {
        tab.States[1].SkipForwardsAnim = true;
        tab["Locked"] = true;
        // No frame has passed since the switch, so the jump to the end happens within the setter.
        Assert.Equal(4, chain.LocalPosition.X);
        Assert.True(label.Active);
        Frames();
        Assert.False(label.Active);
    }

    [Fact]
    public void An_object_is_shown_while_any_state_requires_it()
    {
        var copy = Template.Parse("test/shared", """
            <Template id="test/shared">
              <FlowMultiToggle><State name="A" activeWhileOn="#Star"/><State name="B" isOn="true" activeWhileOn="#Star"/></FlowMultiToggle>
              <Object name="Star"/>
            </Template>
            """).Instantiate();
        var (toggle, star) = (copy.Get<FlowMultiToggle>()!, copy.Find("Star")!);
        toggle["A"] = true;
        // B was on from the start and A came later. Star has to outlast B because A still needs
        // it, and is hidden as soon as A goes off too.
        toggle["B"] = false;
        Assert.True(star.Active);
        toggle["A"] = false;
        Assert.False(star.Active);
    }

    [Fact]
    public void A_hidden_element_stays_hidden_when_its_state_changes()
    {
        var copy = Template.Parse("test/hidden", """
            <Template id="test/hidden">
              <TestSequencer id="Dim"><Step Target="#Face" Duration="0.1"><TestMove To="4"/></Step></TestSequencer>
              <Object name="Face"/>
              <Object name="States"><FlowMultiToggle><State name="Disabled" sequencer="#Dim"/></FlowMultiToggle></Object>
            </Template>
            """).Instantiate();
        var toggle = copy.Find("States")!.Get<FlowMultiToggle>()!;
        copy.Active = false;
        // The sequencer sits on the root of the copy, which is the hidden object itself. Playing
        // it from the start would show that object, as SequencerTests demonstrates, so the toggle
        // must not do so here.
        toggle["Disabled"] = true;
        Frames(10);
        Assert.False(copy.Active);
        copy.Active = true;
        // No frame passes after the object is shown, so the animation must already be at its end.
        Assert.Equal(4, copy.Find("Face")!.LocalPosition.X);
    }

    [Fact]
    public void A_toggle_shows_its_states_without_animation_when_enabled_again()
    {
        tab.Object.Active = false;
        tab["Locked"] = true;
        tab.Object.Active = true;
        Assert.True(chain.Active && !label.Active);
        Assert.Equal(4, chain.LocalPosition.X);
    }

    /// <summary>For example, the same animation may dim a button while it is disabled and while it is locked.</summary>
    [Theory]
    [InlineData("Disabled", "Locked")]
    [InlineData("Locked", "Disabled")]
    public void States_can_share_an_animation(string lasting, string passing)
    {
        var copy = Template.Parse("test/button", """
            <Template id="test/button">
              <FlowMultiToggle>
                <State name="Disabled" sequencer="#Dim" activeWhileOn="#Cross"/>
                <State name="Locked" sequencer="#Dim" activeWhileOn="#Padlock"/>
              </FlowMultiToggle>
              <Object name="Dim"><TestSequencer><Step Target="#Face" Duration="0.25"><TestMove To="4"/></Step></TestSequencer></Object>
              <Object name="Face"/><Object name="Cross"/><Object name="Padlock"/>
            </Template>
            """).Instantiate();
        var (toggle, face) = (copy.Get<FlowMultiToggle>()!, copy.Find("Face")!);
        toggle[lasting] = true;
        Frames(20);
        // Hiding and showing the copy makes the toggle apply its states again, and the shared
        // animation has to stay at its end although the other state is off.
        copy.Active = false;
        copy.Active = true;
        Frames(20);
        Assert.Equal(4, face.LocalPosition.X);

        toggle[passing] = true;
        Frames(20);
        // The passing state goes off while the lasting one is still on, so the animation they
        // share must not run back. Both orders are tested, as it must not matter which state comes
        // first in the template.
        toggle[passing] = false;
        Frames(20);
        Assert.Equal(4, face.LocalPosition.X);
        Assert.True(toggle.GetState(lasting)!.ActiveWhileOn[0].Active && !toggle.GetState(passing)!.ActiveWhileOn[0].Active);
        toggle[lasting] = false;
        Frames(20);
        Assert.Equal(0, face.LocalPosition.X);
    }

    [Fact]
    public void A_chosen_state_turns_off_the_other_states_in_the_given_range()
    {
        var toggle = Template.Parse("test/choice", """
            <Template id="test/choice">
              <FlowMultiToggle><State name="Locked"/><State name="Other" isOn="true"/><State name="Selected" isOn="true"/></FlowMultiToggle>
            </Template>
            """).Instantiate().Get<FlowMultiToggle>()!;
        // The range runs from Selected to Locked in the order of the enum, not of the template.
        // Other lies between the two in the template, but it is no enum member and stays on.
        toggle.Choose(TestTabState.Kinds.Locked, TestTabState.Kinds.Selected, TestTabState.Kinds.Locked);
        Assert.Equal(["Locked", "Other"], toggle.States.Where(static state => state.IsOn).Select(static state => state.Name));
    }

    [Fact]
    public void A_toggle_allocates_nothing_after_it_was_first_switched()
    {
        // The first rounds may allocate, for example to build the sequence, so only a later round
        // is measured.
        for (var i = 0; i < 2; i++) Switch();
        Assert.Equal(0, AllocatedBytes.Of(Switch));

        void Switch()
        {
            tab["Locked"] = true;
            Frames(20);
            tab["Locked"] = false;
            Frames(20);
        }
    }
}
