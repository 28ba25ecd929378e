namespace Kestrine.Game.UI.Texts;

/// <summary>A text field. Its label and placeholder are <see cref="TamberText"/>s, which follow the language by themselves.</summary>
public sealed class TamberTextInputField : InputField
{
    public void ClearText() => Text = "";
}
