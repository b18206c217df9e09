/*
 * Turns one comma-separated line of text per language into rows that carry the ids and dates of
 * the English survey options. `ORDER` links the two: a kind's position there is the position of
 * its text in each line. The tables are built once at loading, and `surveyOptionsIn` then only
 * looks them up by locale.
 */
import { Locale, SurveyOptionKind as Kind } from '@app/core/enumerations';
import { fixedRows, type Row, type Rows } from '../synchronisation/rows';
import { surveyOptions } from './surveyOptions';

/**
 * Moving, adding or removing a kind here means doing the same in every language's line, or answers
 * get the wrong texts. Every kind that occurs in `surveyOptions` has to stand here, since its
 * position is looked up without a fallback.
 */
const ORDER = [
  [Kind.Easy, Kind.Moderate, Kind.Hard, Kind.VeryHard, Kind.AllOut],
  [Kind.Time, Kind.Intensity, Kind.Fatigue, Kind.Nutrition, Kind.Sleep, Kind.Stress, Kind.Sick, Kind.Injured],
  [Kind.DeviceIssue, Kind.Other, Kind.DidNotPass, Kind.DidNotStruggle],
].flat();

/** In the order above. */
const TEXTS: Record<Exclude<Locale, Locale.English>, string> = {
  [Locale.German]:
    'Leicht, Mäßig, Hart, Sehr hart, Am Limit, Zeit, Intensität, Ermüdung vom Training, Ernährung, Schlaf, Stress oder Motivation, Krank, Verletzt, Ausrüstung, Sonstiges, Ich habe es nicht geschafft, Es fiel mir nicht schwer',
  [Locale.French]:
    'Facile, Modéré, Difficile, Très difficile, À fond, Temps, Intensité, Fatigue de l’entraînement, Alimentation, Sommeil, Stress ou motivation, Malade, Blessé, Équipement, Autre, Je n’ai pas réussi, Je n’ai pas eu de mal',
  [Locale.Italian]:
    'Facile, Moderato, Duro, Molto duro, Al massimo, Tempo, Intensità, Fatica da allenamento, Alimentazione, Sonno, Stress o motivazione, Malattia, Infortunio, Attrezzatura, Altro, Non ce l’ho fatta, Non ho faticato',
  [Locale.Spanish]:
    'Fácil, Moderado, Duro, Muy duro, Al límite, Tiempo, Intensidad, Fatiga del entrenamiento, Alimentación, Sueño, Estrés o motivación, Enfermedad, Lesión, Equipamiento, Otro, No lo he superado, No me ha costado',
  [Locale.SpanishLatinAmerica]:
    'Fácil, Moderado, Duro, Muy duro, Al límite, Tiempo, Intensidad, Fatiga del entrenamiento, Alimentación, Sueño, Estrés o motivación, Enfermedad, Lesión, Equipo, Otro, No lo logré, No me costó',
  [Locale.PortugueseBr]:
    'Fácil, Moderado, Difícil, Muito difícil, No limite, Tempo, Intensidade, Fadiga do treino, Alimentação, Sono, Estresse ou motivação, Doença, Lesão, Equipamento, Outro, Não consegui, Não tive dificuldade',
  [Locale.PortuguesePt]:
    'Fácil, Moderado, Difícil, Muito difícil, No limite, Tempo, Intensidade, Fadiga do treino, Alimentação, Sono, Stress ou motivação, Doença, Lesão, Equipamento, Outro, Não consegui, Não tive dificuldade',
  [Locale.Dutch]:
    'Makkelijk, Matig, Zwaar, Zeer zwaar, Alles gegeven, Tijd, Intensiteit, Vermoeid door training, Voeding, Slaap, Stress of motivatie, Ziek, Geblesseerd, Materiaal, Anders, Ik heb het niet gehaald, Ik had geen moeite',
  [Locale.Russian]:
    'Легко, Умеренно, Тяжело, Очень тяжело, На пределе, Время, Интенсивность, Усталость от тренировок, Питание, Сон, Стресс или мотивация, Болезнь, Травма, Оборудование, Другое, У меня не получилось, Мне не было трудно',
  [Locale.Japanese]:
    '楽, ふつう, きつい, とてもきつい, 限界, 時間, 強度, トレーニングの疲労, 栄養, 睡眠, ストレスまたはモチベーション, 体調不良, けが, 機材, その他, 達成できなかった, 苦労しなかった',
  [Locale.Korean]:
    '쉬움, 보통, 힘듦, 매우 힘듦, 한계, 시간, 강도, 훈련 피로, 영양, 수면, 스트레스 또는 동기, 아픔, 부상, 장비, 기타, 해내지 못했습니다, 힘들지 않았습니다',
  [Locale.Chinese]:
    '轻松, 适中, 困难, 非常困难, 竭尽全力, 时间, 强度, 训练疲劳, 营养, 睡眠, 压力或动力, 生病, 受伤, 设备, 其他, 我没有完成, 我并不吃力',
  [Locale.ChineseTraditional]:
    '輕鬆, 適中, 困難, 非常困難, 竭盡全力, 時間, 強度, 訓練疲勞, 營養, 睡眠, 壓力或動力, 生病, 受傷, 設備, 其他, 我沒有完成, 我並不吃力',
};

/**
 * Keys are in lower case, and the lookup lowers its argument too, so the spelling of a locale in a
 * path may differ in case.
 */
const byAddress = new Map(
  Object.entries(TEXTS).map(([locale, list]): [string, Rows<Row & { readonly text: string }>] => {
    // A comma with a space after it ends a text, so no answer may contain one. One too many would
    // shift all the texts behind it.
    const texts = list.split(', ');
    // Sick is at position 11 in `ORDER`, so its German row gets the twelfth text, 'Krank'. The
    // date is that of the English row, so advancing that one advances every translation with it.
    const rows = surveyOptions
      .all()
      .map(({ id, kind, updated }) => ({ id, text: texts[ORDER.indexOf(kind)]!, updated }));
    return [locale.toLowerCase(), fixedRows(rows)];
  }),
);

/** A language that has none gives an empty list, and devices then show the English texts. */
export const surveyOptionsIn = (locale: string) => byAddress.get(locale.toLowerCase()) ?? fixedRows([]);
