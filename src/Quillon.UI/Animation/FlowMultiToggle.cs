using System.Runtime.CompilerServices;

namespace Quillon.UI.Animation;

/// <summary>What the states of the game's buttons, tabs, rows and widgets are made of.</summary>
public class FlowMultiToggle : BaseMultiToggle<FlowMultiToggleEntry>
{
    /// <summary>
    /// The state with this member's name, and none of the others up to the last that the caller names: they exclude each other.
    /// </summary>
    public void Choose<T>(T chosen, T first, T last) where T : struct, Enum
    {
        for (var i = Unsafe.As<T, int>(ref first); i <= Unsafe.As<T, int>(ref last); i++)
            SetStateActive(Enum.GetName(Unsafe.As<int, T>(ref i)) ?? "", i == Unsafe.As<T, int>(ref chosen));
    }
}

/// <summary>Another name for the same, which templates use.</summary>
public class AnimSequencerState : FlowMultiToggle;

/// <summary>Its states are an enumeration's members.</summary>
public class TypedFlowMultiToggle<T> : FlowMultiToggle where T : struct, Enum
{
    protected override Type? GetFixedEnumType() => typeof(T);

    public bool this[T state]
    {
        get => GetStateActive(Unsafe.As<T, int>(ref state));
        set => SetStateActive(Unsafe.As<T, int>(ref state), value);
    }
}
