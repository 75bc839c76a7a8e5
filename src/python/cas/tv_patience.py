"""A time limit for one computation, so that a single stubborn SymPy call does not use up the whole request."""

import sys
from time import perf_counter


# Where an exception is lost (in a destructor, say) the next one comes this many seconds later.
AGAIN = 0.05


class _TimeUp(BaseException):
    """Not an Exception: SymPy would catch it and go on."""


def within(seconds, work, otherwise=None):
    """What `work()` gives, or `otherwise` when it takes longer. Looks at the clock as Python functions are called."""
    limit = perf_counter() + seconds

    calls = 0

    def look(*_):
        nonlocal limit, calls
        calls += 1
        if not calls & 63 and perf_counter() > limit:
            limit = perf_counter() + AGAIN
            raise _TimeUp

    stop = _watch(look)
    try:
        return work()
    except _TimeUp:
        return otherwise
    finally:
        stop()


def _watch(look):
    monitoring = getattr(sys, 'monitoring', None)
    if monitoring is None or monitoring.get_tool(_TOOL):
        before = sys.gettrace()
        sys.settrace(look)
        return lambda: sys.settrace(before)
    monitoring.use_tool_id(_TOOL, 'patience')
    monitoring.register_callback(_TOOL, monitoring.events.PY_START, look)
    monitoring.set_events(_TOOL, monitoring.events.PY_START)

    def stop():
        monitoring.set_events(_TOOL, 0)
        monitoring.register_callback(_TOOL, monitoring.events.PY_START, None)
        monitoring.free_tool_id(_TOOL)

    return stop


_TOOL = 4
