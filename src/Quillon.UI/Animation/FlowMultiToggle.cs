namespace Quillon.UI.Animation;

/// <summary>What the states of the game's buttons, tabs, rows and widgets are made of.</summary>
public class FlowMultiToggle : BaseMultiToggle<FlowMultiToggleEntry>;

/// <summary>Another name for the same, which templates use.</summary>
public class AnimSequencerState : FlowMultiToggle;

/// <summary>Its states are an enumeration's members.</summary>
public class TypedFlowMultiToggle<T> : FlowMultiToggle where T : struct, Enum
{
    protected override Type? GetFixedEnumType() => typeof(T);
}
