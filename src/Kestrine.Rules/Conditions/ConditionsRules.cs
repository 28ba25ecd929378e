/*
 * Makes the condition checker, and the value picker that relies on it, available for injection.
 */
namespace Kestrine.Rules.Conditions;

static class ConditionsRules
{
    public static void Bind(IMorvicDiBindings bindings)
    {
        bindings.Bind<Requirements>();
        bindings.Bind<RequirementsUtils>();
    }
}
