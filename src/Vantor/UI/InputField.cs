namespace Vantor.UI;
public class InputField : Control
{
}
