type Voice = Pick<SpeechSynthesisVoice, 'name' | 'lang' | 'localService'>

const PREFERRED_LANGUAGES = ['es-co', 'es-419', 'es-mx', 'es-us', 'es-es']

/** The best Spanish voice of those given. One that speaks from a server is silent without the network. */
export function chooseVoice<V extends Voice>(voices: readonly V[], hasNetwork: boolean): V | undefined {
  const spanish = voices.filter(
    (voice) => /^es(-|$)/i.test(languageOf(voice)) && (hasNetwork || voice.localService),
  )
  for (const language of PREFERRED_LANGUAGES) {
    const fitting = spanish.filter((voice) => languageOf(voice).toLowerCase() === language)
    if (fitting.length) return fitting.find(({ name }) => /natural|online/i.test(name)) ?? fitting[0]
  }
  return spanish[0]
}

/** Some phones write `es_MX`. */
export function languageOf({ lang }: Voice): string {
  return lang.replaceAll('_', '-')
}
