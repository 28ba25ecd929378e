using Kestrine.Screens.Settings;

namespace Kestrine.Screens.Tests;

public sealed class LanguageChangeTests : MenusTest
{
    [Fact]
    public void Open_screens_switch_to_a_new_language_and_keep_their_values()
    {
        try
        {
            Session<ScreenManager>().RequestDialog<SettingsDialog>();
            Until(IsOpen<SettingsDialog>);
            var numbers = Labels().Where(
                static label => int.TryParse(label.Text, out _)).Select(static label => (Label: label, label.Text)).ToList();
            Assert.NotEmpty(numbers);

            Lang.Language = "de";
            AppContext.Instance.Container.Resolve<LocalisationSystem>()!.DispatchLocalisationChangedEvent();

            Assert.All(numbers, static number => Assert.Equal(number.Text, number.Label.Text));
            Assert.DoesNotContain(Labels(), static label => label.Text.Contains('['));
            Assert.Contains(Labels(), static label => label.Text.StartsWith("Spieler-ID ", StringComparison.Ordinal));
        }
        finally
        {
            Lang.Language = "en";
        }
    }

    static IEnumerable<TamberText> Labels() => SceneObject.FindAll<TamberText>();
}
