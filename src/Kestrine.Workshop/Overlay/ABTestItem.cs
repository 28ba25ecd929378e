/*
 * Fills a drop-down with one test's variants and turns the tester's choice into an allocation.
 * Setup must come first, since the other members read the test that it stores. The drop-down
 * reacts only while the item is enabled and the test can be changed for this kind of user.
 */
using Kestrine.Game.Server;
using Kestrine.Model.RemoteConfiguration;

namespace Kestrine.Workshop.Overlay;

/// <summary>An A/B test in the list, with the variant that the tester has chosen.</summary>
public sealed class ABTestItem : Component
{
    [Authored] TamberText testName = null!;
    [Authored] ToolDropDown variantDropdown = null!;
    [Authored] SceneObject[] enabledObjects = [];
    [Authored] SceneObject[] disabledObjects = [];

    ABTest abTest = null!;
    bool isNewUser, isEnabled = true;

    public bool CanChangeABTest => abTest.CanTestBeChanged(isNewUser);

    public void Setup(ABTest test, bool isNew)
    {
        abTest = test;
        isNewUser = isNew;
        testName.SetLocalisedText(test.id);
        variantDropdown.Setup([.. test.variants.Select(static variant => variant.id)]);
        ShowWhetherItCanBeChanged();
    }

    /// <summary>
    /// The drop-down lists the variants in the test's order, so its index fits both. A negative
    /// index means no choice and must not reach the variants.
    /// </summary>
    public string SelectedVariant() => variantDropdown.Selected < 0 ? "" : abTest.variants[variantDropdown.Selected].id;

    public ABTestUserAllocation ToAllocation() => new() { abTestId = abTest.id, variantId = SelectedVariant() };

    public void SetEnabled(bool enabled)
    {
        isEnabled = enabled;
        ShowWhetherItCanBeChanged();
        foreach (var shown in enabledObjects) shown.Active = enabled;
        foreach (var shown in disabledObjects) shown.Active = !enabled;
    }

    void ShowWhetherItCanBeChanged() => variantDropdown.Interactable = isEnabled && CanChangeABTest;
}
