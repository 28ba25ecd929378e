namespace Kestrine.Game.UI.Controls;

/// <summary>
/// A button over an input field, which takes the first tap. It can be larger than the field, so that it is easier to hit.
/// </summary>
public sealed class InputFieldCover
{
    [Authored] UIButton? inputButton = null;
    [Authored] Graphic? inputButtonTouchable = null;

    public void LeadInto(InputField field) => inputButton.TryAddListener(field.Focus);

    /// <summary>Lets taps through to the text field while the player types, so that they move the caret.</summary>
    public void SetTyping(bool isTyping)
    {
        if (inputButtonTouchable) inputButtonTouchable.Touchable = !isTyping;
    }
}
