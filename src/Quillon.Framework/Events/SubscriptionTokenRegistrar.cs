/*
 * Keeps the subscription tokens of one owner, so that UnregisterToken can end a single
 * subscription and Unregister the rest, after which the registrar is empty and can be used again.
 */
namespace Quillon.Framework.Events;

/// <summary>Collects the subscriptions of an owner, to end them together.</summary>
public abstract class BaseSubscriptionTokenRegistrar<T>(object owner) where T : ISubscriptionToken
{
    const string CH = "SubscriptionToken";

    readonly List<T> tokens = [];

    public object Object => owner;

    public void Register(T token)
    {
        // Tokens are compared with Equals, so two EventBusSubscriptionToken values with the same
        // bus, listener and type count as one.
        if (tokens.Contains(token))
            Logger.WarnCh(CH, "Attempted to register subscription token that is already registered!");
        else
            tokens.Add(token);
    }

    public void UnregisterToken(T token)
    {
        if (!tokens.Contains(token))
        {
            Logger.WarnCh(CH, "Attempted to remove subscription token that isn't registered!");
            return;
        }
        token.Unsubscribe();
        tokens.Remove(token);
    }

    public void Unregister()
    {
        foreach (var token in tokens)
            token.Unsubscribe();
        tokens.Clear();
    }
}

public sealed class SubscriptionTokenRegistrar(object owner) : BaseSubscriptionTokenRegistrar<ISubscriptionToken>(owner);
