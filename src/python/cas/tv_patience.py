"""A limit for one computation, so that a single stubborn SymPy call does not use up the whole request.

Time is counted in function calls: the answer is the same on a slow or a busy device. Only work that runs far longer than
its calls tell is ended by the clock, and then the user hears of it (`ran_late`)."""

import sys
from time import perf_counter

from mpmath import mp
from sympy.core.parameters import global_parameters

# Where an exception is lost (in a destructor, say) the next one comes this many calls later.
AGAIN = 25_000
CALLS_IN_A_SECOND = 500_000
# A second never lasts more than so many real ones.
STRETCH = 10


class _TimeUp(BaseException):
    """Not an Exception: SymPy would catch it and go on."""


def within(seconds, work, otherwise=None):
    """What `work()` gives, or `otherwise` when it takes longer than about so many seconds on a quick device.

    Limits may be nested: when an outer one runs out, the inner ones end with it.
    """
    depth = len(_limits)
    settings = mp.prec, global_parameters.evaluate
    stop = _watch(_look) if depth == 0 else None
    try:
        _limits.append((_calls + seconds * CALLS_IN_A_SECOND, perf_counter() + STRETCH * seconds))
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


def ran_late():
    """Whether the clock, not the count, ended a computation since this was asked last."""
    global _is_late
    was, _is_late = _is_late, False
    return was


_limits = []  # (count of calls, latest time), outermost first
_calls = 0
_is_late = False
_CAN_MONITOR = hasattr(sys, 'monitoring')


def _look(*_):
    global _calls, _is_late
    _calls += 1
    if not _calls & 63:
        now = perf_counter()
        for depth, (calls, latest) in enumerate(_limits):
            if _calls > calls or now > latest:
                _is_late = _is_late or _calls <= calls
                _limits[depth:] = [(_calls + AGAIN, now + STRETCH)] * (len(_limits) - depth)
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
