namespace Kestrine.Game.UI.Controls;

/// <summary>Around controls: an offer that may come by itself, before somebody who presses Enter for something else.</summary>
public interface IMayComeUnasked
{
    bool HasComeUnasked { get; }
}
