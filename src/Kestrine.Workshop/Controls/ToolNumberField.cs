using System.Globalization;

namespace Kestrine.Workshop.Controls;

/// <summary>An input field for a whole number. Any other text is refused: it turns red, and the title asks for a whole number.</summary>
public sealed class ToolNumberField : Component
{
    [Authored] TamberTextInputField field = null!;
    [Authored] TamberText title = null!;
    [Authored] TextLabel label = null!;

    Color usual;
    string name = "";

    protected override void OnCreated()
    {
        usual = label.Color;
        field.Changed += _ =>
        {
            label.Color = usual;
            title.SetLocalisedText(name);
        };
    }

    public void Setup(string text, int? value)
    {
        name = text;
        title.SetLocalisedText(name);
        field.Text = value?.ToString(CultureInfo.CurrentCulture) ?? "";
    }

    public string Text { get => @field.Text; set => @field.Text = value; }

    public bool TryRead(out int value)
    {
        var isNumber = int.TryParse(field.Text, NumberStyles.Integer, CultureInfo.CurrentCulture, out value);
        if (isNumber) return true;
        label.Color = new(1, 0.42f, 0.37f);
        title.SetLocalisedText($"{name}: a whole number, please");
        return false;
    }
}
