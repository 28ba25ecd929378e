using System.Runtime.CompilerServices;

namespace Quillon.UI.Animation;

/// <summary>The multi-toggle that shows the states of the game's buttons, tabs, rows and widgets.</summary>
public class FlowMultiToggle : BaseMultiToggle<FlowMultiToggleEntry>
{
    /// <summary>
    /// Chooses one of the states that are named like the enumeration's members from <paramref name="first"/> to <paramref name="last"/>.
    /// Turns on the chosen state, and turns off the others.
    /// </summary>
    public void Choose<T>(T chosen, T first, T last) where T : struct, Enum
    {
        for (var i = Unsafe.As<T, int>(ref first); i <= Unsafe.As<T, int>(ref last); i++)
            SetStateActive(Enum.GetName(Unsafe.As<int, T>(ref i)) ?? "", i == Unsafe.As<T, int>(ref chosen));
    }
}

/// <summary>Alias of <see cref="FlowMultiToggle"/>, used by templates.</summary>
public class AnimSequencerState : FlowMultiToggle;

/// <summary>A multi-toggle whose states are an enumeration's members.</summary>
public class TypedFlowMultiToggle<T> : FlowMultiToggle where T : struct, Enum
{
    protected override Type? GetFixedEnumType() => typeof(T);

    public bool this[T state]
    {
        get => GetStateActive(Unsafe.As<T, int>(ref state));
        set => SetStateActive(Unsafe.As<T, int>(ref state), value);
    }
}
