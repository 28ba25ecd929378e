namespace Quillon.Base.Collections;

/// <summary>
/// A counted lock: locked while at least one of its tokens is held. Has callbacks for the first token that is taken, for every token that
/// is taken or released, and for the release of the last one.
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

    /// <summary>Releases a token. Does nothing if it isn't held.</summary>
    public virtual void Release(T token)
    {
        if (!tokens.Remove(token)) return;
        Released?.Invoke(tokens.Count);
        if (tokens.Count == 0)
            FullyReleased?.Invoke();
    }

    /// <summary>Releases all tokens at once. Calls only <see cref="FullyReleased"/>, and the tokens' IsReleased stays false.</summary>
    public virtual void ReleaseAll()
    {
        tokens.Clear();
        FullyReleased?.Invoke();
    }

    /// <summary>Calls back for each token, oldest first. Tokens that the callback releases are skipped.</summary>
    public void ForEachLockToken(Action<T> callback)
    {
        foreach (var token in tokens.ToArray())
            if (tokens.Contains(token)) callback(token);
    }

    /// <summary>Calls back for each token, newest first. The callback may release its token.</summary>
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

    /// <summary>A token keeps its lock locked until it is released. Releasing it a second time does nothing.</summary>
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
