"""Requests to the package as the worker sends them: JSON in, JSON out."""

import json

import tavelo_cas


def ask(op, expr=None, **fields):
    return json.loads(tavelo_cas.run(json.dumps({'op': op, 'expr': expr, **fields})))


def titles(answer):
    return [step['title'] for step in answer['steps']]
