namespace Quillon.Base.Collections;

/// <summary>
/// A counted lock: held while anybody keeps a token of it. Its callbacks hear the first hold, every change and the last release.
/// </summary>
public class QLLocker<T> where T : QLLocker.LockToken, new()
{
    readonly List<T> tokens = [];

    public Action? StartedLock;
    public Action<int>? Retained;
    public Action<int>? Released;
    public Action? FullyReleased;

    public bool Unlocked => tokens.Count == 0;

    public virtual T Retain()
    {
        T token = new();
        token.Init(released => Release((T)released));
        tokens.Add(token);
        if (tokens.Count == 1)
            StartedLock?.Invoke();
        Retained?.Invoke(tokens.Count);
        return token;
    }

    /// <summary>Gives one hold back. A token that is not held changes nothing.</summary>
    public virtual void Release(T token)
    {
        if (!tokens.Remove(token)) return;
        Released?.Invoke(tokens.Count);
        if (tokens.Count == 0)
            FullyReleased?.Invoke();
    }

    /// <summary>Forgets every hold. The tokens are not told.</summary>
    public virtual void ReleaseAll()
    {
        tokens.Clear();
        FullyReleased?.Invoke();
    }

    /// <summary>First to last. What the callback releases is passed over.</summary>
    public void ForEachLockToken(Action<T> callback)
    {
        foreach (var token in tokens.ToArray())
            if (tokens.Contains(token)) callback(token);
    }

    /// <summary>Last to first; the callback may release the token it gets.</summary>
    public void ForEachLockTokenReverse(Action<T> callback)
    {
        for (var i = tokens.Count - 1; i >= 0; i--)
            callback(tokens[i]);
    }
}

public class QLLocker : QLLocker<QLLocker.LockToken>
{
    public QLLocker() { }

    public QLLocker(Action? startLocked, Action? fullyReleased)
    {
        StartedLock = startLocked;
        FullyReleased = fullyReleased;
    }

    /// <summary>One hold of a lock. Releasing it twice has the effect of once.</summary>
    public class LockToken
    {
        Action<LockToken>? releaseCallback;

        public virtual void Init(Action<LockToken> releaseCallback) => this.releaseCallback = releaseCallback;

        public virtual void Release()
        {
            releaseCallback?.Invoke(this);
            releaseCallback = null;
        }

        public virtual bool IsReleased => releaseCallback == null;
    }
}
