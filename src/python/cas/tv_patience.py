"""A time limit for one computation, so that a single stubborn SymPy call does not use up the whole request."""

import sys
from time import perf_counter

from mpmath import mp
from sympy.core.parameters import global_parameters

# Where an exception is lost (in a destructor, say) the next one comes this many seconds later.
AGAIN = 0.05
# A slow or busy device would give worse answers than a fast one. So a second is not over before this many function
# calls were made in it, though it never lasts more than `STRETCH` real ones.
CALLS_IN_A_SECOND = 500_000
STRETCH = 6


class _TimeUp(BaseException):
    """Not an Exception: SymPy would catch it and go on."""


def within(seconds, work, otherwise=None):
    """What `work()` gives, or `otherwise` when it takes longer. Looks at the clock as Python functions are called.

    Limits may be nested: when an outer one runs out, the inner ones end with it.
    """
    depth = len(_limits)
    settings = mp.prec, global_parameters.evaluate
    stop = _watch(_look) if depth == 0 else None
    try:
        now = perf_counter()
        _limits.append((now + seconds, _calls + seconds * CALLS_IN_A_SECOND, now + STRETCH * seconds))
        return work()
    except _TimeUp as end:
        if end.args[0] < depth:
            raise
        mp.prec, global_parameters.evaluate = settings  # the end may have come just as a `with` was putting them back
        return otherwise
    finally:
        del _limits[depth:]
        if stop:
            stop()
        elif not _CAN_MONITOR:
            sys.settrace(_look)  # an exception ends the tracing


_limits = []  # (time, count of calls, latest time), outermost first
_calls = 0
_CAN_MONITOR = hasattr(sys, 'monitoring')


def _look(*_):
    global _calls
    _calls += 1
    if not _calls & 63:
        now = perf_counter()
        for depth, (time, calls, latest) in enumerate(_limits):
            if now > time and _calls > calls or now > latest:
                _limits[depth:] = [(now + AGAIN, 0, now + AGAIN)] * (len(_limits) - depth)
                raise _TimeUp(depth)


def _watch(look):
    if not _CAN_MONITOR:
        before = sys.gettrace()
        sys.settrace(look)
        return lambda: sys.settrace(before)
    monitoring = sys.monitoring
    if not monitoring.get_tool(_TOOL):  # an interrupted request may have left it taken
        monitoring.use_tool_id(_TOOL, 'patience')
    monitoring.register_callback(_TOOL, monitoring.events.PY_START, look)
    monitoring.set_events(_TOOL, monitoring.events.PY_START)

    def stop():
        monitoring.set_events(_TOOL, 0)
        monitoring.register_callback(_TOOL, monitoring.events.PY_START, None)
        monitoring.free_tool_id(_TOOL)

    return stop


_TOOL = 4
