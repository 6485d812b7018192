// A test that fails halfway must not leave its fake clock to the next, which would wait until its time is up.
beforeEach(() => void jest.useRealTimers());
