global.__DEV__ = true;
