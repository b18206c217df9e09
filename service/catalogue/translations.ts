// The short lists of the catalogue in the application's languages. Workouts, plans and the help for devices are English.

import { AnnotationTypes, Locale } from '@app/core/enumerations';
import { profiles, ZONE_NAMES } from '../../assets/workouts/packagedCatalogue';
import { fixedRows, type Row, type Rows } from '../synchronisation/rows';
import { annotationColors, PALETTE } from './annotationTypes';
import { GENDERS } from './fixedTables';
import { PACKAGED } from './workouts';

/**
 * The ids for the notes lists, matched by position: the second German text, Krankheit, becomes the
 * name of AnnotationTypes.Sickness. A sixth type here needs a sixth text in every language, or
 * rowsOf throws while the module loads.
 */
const NOTES = [
  AnnotationTypes.Note,
  AnnotationTypes.Sickness,
  AnnotationTypes.Injury,
  AnnotationTypes.TimeOff,
  AnnotationTypes.StageRace,
];

/** Each list is in the order of the English one. */
interface Texts {
  /**
   * The texts get the ids 1, 2, 3 and so on, and there must be as many of them as GENDERS has
   * entries.
   */
  readonly genders: string;
  readonly notes: string;
  /**
   * Follows PALETTE, not annotationColors, because coloursOf looks up the position of a colour
   * there.
   */
  readonly colours: string;
  /**
   * The ids are the keys of ZONE_NAMES in their order, so the first text belongs to the first key
   * whatever its number.
   */
  readonly zones: string;
  /**
   * Numbered from 1 like the genders: the eighteenth German text, Ausdauer mit Sprints, gets id
   * 18. Swapping two texts passes the count check and gives both profiles the wrong name.
   */
  readonly profiles: string;
}

/**
 * A language added to Locale does not compile until it has its texts here. English is left out, so
 * rowsIn finds no rows for it. Each string is cut at a comma followed by a space, so a single text
 * must not contain that pair, and every language, Japanese and Chinese included, has to separate
 * its texts with the Latin comma and a space.
 */
const TEXTS: Record<Exclude<Locale, Locale.English>, Texts> = {
  [Locale.German]: {
    genders: 'Weiblich, Männlich, Nichtbinär, Eigene Angabe, Keine Angabe',
    notes: 'Notiz, Krankheit, Verletzung, Auszeit, Etappenrennen',
    colours: 'Blau, Grün, Rot, Gelb, Lila, Orange, Türkis, Grau',
    zones: 'Ausdauer, Tempo, Sweet Spot, Schwelle, VO2max, Anaerob, Sprint',
    profiles:
      'Gleichmäßig, Lange Intervalle, Kurze Intervalle, Over-Unders, Ansteigend, Leiter, Pyramide, Abfallend, Dichte, Mikrobursts, Bursts, Harter Beginn, Bergauf, Trittfrequenz, Kraft, Wellen, Sprints, Ausdauer mit Sprints, Rennsimulation, Lange Fahrten, Erholung, Aktivierung, Tests, Erste Fahrten',
  },
  [Locale.French]: {
    genders: 'Femme, Homme, Non binaire, Personnalisé, Je préfère ne pas répondre',
    notes: 'Note, Maladie, Blessure, Pause, Course par étapes',
    colours: 'Bleu, Vert, Rouge, Jaune, Violet, Orange, Turquoise, Gris',
    zones: 'Endurance, Tempo, Sweet Spot, Seuil, VO2 max, Anaérobie, Sprint',
    profiles:
      'Régulier, Intervalles longs, Intervalles courts, Over-unders, Progressif, Échelle, Pyramide, Dégressif, Densité, Micro-accélérations, Accélérations, Départs rapides, Montée, Cadence, Force, Vagues, Sprints, Endurance et sprints, Simulation de course, Longues sorties, Récupération, Activation, Tests, Premières sorties',
  },
  [Locale.Italian]: {
    genders: 'Donna, Uomo, Non binario, Personalizzato, Preferisco non rispondere',
    notes: 'Nota, Malattia, Infortunio, Pausa, Corsa a tappe',
    colours: 'Blu, Verde, Rosso, Giallo, Viola, Arancione, Turchese, Grigio',
    zones: 'Endurance, Tempo, Sweet Spot, Soglia, VO2 max, Anaerobico, Sprint',
    profiles:
      'Costante, Intervalli lunghi, Intervalli brevi, Over-under, Progressivo, Scala, Piramide, Decrescente, Densità, Microscatti, Scatti, Partenze forti, Salita, Cadenza, Forza, Onde, Sprint, Endurance con sprint, Simulazione di gara, Uscite lunghe, Recupero, Attivazione, Test, Prime uscite',
  },
  [Locale.Spanish]: {
    genders: 'Mujer, Hombre, No binario, Personalizado, Prefiero no decirlo',
    notes: 'Nota, Enfermedad, Lesión, Descanso, Carrera por etapas',
    colours: 'Azul, Verde, Rojo, Amarillo, Morado, Naranja, Turquesa, Gris',
    zones: 'Resistencia, Tempo, Sweet Spot, Umbral, VO2 máx., Anaeróbico, Sprint',
    profiles:
      'Constante, Intervalos largos, Intervalos cortos, Over-unders, Progresivo, Escalera, Pirámide, Descendente, Densidad, Microacelerones, Acelerones, Salidas fuertes, Subida, Cadencia, Fuerza, Olas, Sprints, Resistencia con sprints, Simulación de carrera, Salidas largas, Recuperación, Activación, Tests, Primeras salidas',
  },
  [Locale.SpanishLatinAmerica]: {
    genders: 'Mujer, Hombre, No binario, Personalizado, Prefiero no decirlo',
    notes: 'Nota, Enfermedad, Lesión, Descanso, Carrera por etapas',
    colours: 'Azul, Verde, Rojo, Amarillo, Morado, Naranja, Turquesa, Gris',
    zones: 'Resistencia, Tempo, Sweet Spot, Umbral, VO2 máx., Anaeróbico, Sprint',
    profiles:
      'Constante, Intervalos largos, Intervalos cortos, Over-unders, Progresivo, Escalera, Pirámide, Descendente, Densidad, Microaceleraciones, Aceleraciones, Salidas fuertes, Subida, Cadencia, Fuerza, Olas, Sprints, Resistencia con sprints, Simulación de carrera, Rodadas largas, Recuperación, Activación, Pruebas, Primeras rodadas',
  },
  [Locale.PortugueseBr]: {
    genders: 'Feminino, Masculino, Não binário, Personalizado, Prefiro não dizer',
    notes: 'Nota, Doença, Lesão, Folga, Corrida por etapas',
    colours: 'Azul, Verde, Vermelho, Amarelo, Roxo, Laranja, Turquesa, Cinza',
    zones: 'Resistência, Tempo, Sweet Spot, Limiar, VO2 máx., Anaeróbico, Sprint',
    profiles:
      'Constante, Intervalos longos, Intervalos curtos, Over-unders, Progressivo, Escada, Pirâmide, Decrescente, Densidade, Microacelerações, Acelerações, Inícios fortes, Subida, Cadência, Força, Ondas, Sprints, Resistência com sprints, Simulação de prova, Pedais longos, Recuperação, Ativação, Testes, Primeiros pedais',
  },
  [Locale.PortuguesePt]: {
    genders: 'Feminino, Masculino, Não binário, Personalizado, Prefiro não dizer',
    notes: 'Nota, Doença, Lesão, Pausa, Corrida por etapas',
    colours: 'Azul, Verde, Vermelho, Amarelo, Roxo, Laranja, Turquesa, Cinzento',
    zones: 'Resistência, Tempo, Sweet Spot, Limiar, VO2 máx., Anaeróbico, Sprint',
    profiles:
      'Constante, Intervalos longos, Intervalos curtos, Over-unders, Progressivo, Escada, Pirâmide, Decrescente, Densidade, Microacelerações, Acelerações, Inícios fortes, Subida, Cadência, Força, Ondas, Sprints, Resistência com sprints, Simulação de prova, Voltas longas, Recuperação, Ativação, Testes, Primeiras voltas',
  },
  [Locale.Dutch]: {
    genders: 'Vrouw, Man, Non-binair, Anders, Zeg ik liever niet',
    notes: 'Notitie, Ziekte, Blessure, Vrije tijd, Etappekoers',
    colours: 'Blauw, Groen, Rood, Geel, Paars, Oranje, Turquoise, Grijs',
    zones: 'Duurtraining, Tempo, Sweet Spot, Drempel, VO2max, Anaeroob, Sprint',
    profiles:
      'Gelijkmatig, Lange intervallen, Korte intervallen, Over-unders, Oplopend, Ladder, Piramide, Aflopend, Dichtheid, Microversnellingen, Versnellingen, Harde start, Klimmen, Trapfrequentie, Kracht, Golven, Sprints, Duurtraining met sprints, Wedstrijdsimulatie, Lange ritten, Herstel, Activatie, Tests, Eerste ritten',
  },
  [Locale.Russian]: {
    genders: 'Женский, Мужской, Небинарный, Другой, Не хочу указывать',
    notes: 'Заметка, Болезнь, Травма, Перерыв, Многодневка',
    colours: 'Синий, Зелёный, Красный, Жёлтый, Фиолетовый, Оранжевый, Бирюзовый, Серый',
    zones: 'Выносливость, Темп, Sweet Spot, Порог, МПК, Анаэробная, Спринт',
    profiles:
      'Ровно, Длинные интервалы, Короткие интервалы, Выше и ниже порога, По нарастающей, Лесенка, Пирамида, По убывающей, Плотность, Микроускорения, Ускорения, Быстрый старт, Подъёмы, Каденс, Сила, Волны, Спринты, Выносливость со спринтами, Имитация гонки, Длинные заезды, Восстановление, Активация, Тесты, Первые заезды',
  },
  [Locale.Japanese]: {
    genders: '女性, 男性, ノンバイナリー, カスタム, 回答しない',
    notes: 'メモ, 病気, けが, 休暇, ステージレース',
    colours: '青, 緑, 赤, 黄, 紫, オレンジ, 青緑, グレー',
    zones: 'エンデュランス, テンポ, スイートスポット, 閾値, VO2 Max, 無酸素, スプリント',
    profiles:
      '一定, ロングインターバル, ショートインターバル, オーバーアンダー, プログレッシブ, ラダー, ピラミッド, 漸減, 高密度, マイクロバースト, バースト, ハードスタート, ヒルクライム, ケイデンス, 筋力, ウェーブ, スプリント, エンデュランスとスプリント, レースシミュレーション, ロングライド, リカバリー, 調整, テスト, 初めてのライド',
  },
  [Locale.Korean]: {
    genders: '여성, 남성, 논바이너리, 사용자 지정, 밝히지 않음',
    notes: '메모, 질병, 부상, 휴식, 스테이지 레이스',
    colours: '파랑, 초록, 빨강, 노랑, 보라, 주황, 청록, 회색',
    zones: '지구력, 템포, 스윗 스팟, 역치, VO2 Max, 무산소, 스프린트',
    profiles:
      '일정, 긴 인터벌, 짧은 인터벌, 오버언더, 점증, 사다리, 피라미드, 점감, 고밀도, 마이크로버스트, 버스트, 강한 출발, 오르막, 케이던스, 근력, 물결, 스프린트, 지구력과 스프린트, 레이스 시뮬레이션, 장거리 라이딩, 회복, 활성화, 테스트, 첫 라이딩',
  },
  [Locale.Chinese]: {
    genders: '女, 男, 非二元性别, 自定义, 不愿透露',
    notes: '备注, 疾病, 受伤, 休息, 多日赛',
    colours: '蓝色, 绿色, 红色, 黄色, 紫色, 橙色, 青色, 灰色',
    zones: '耐力, 节奏, 甜区, 阈值, 最大摄氧量, 无氧, 冲刺',
    profiles:
      '匀速, 长间歇, 短间歇, 阈值上下交替, 递增, 阶梯, 金字塔, 递减, 高密度, 微爆发, 爆发, 强力开局, 爬坡, 踏频练习, 力量, 波浪, 冲刺, 耐力加冲刺, 比赛模拟, 长距离骑行, 恢复, 赛前激活, 测试, 初次骑行',
  },
  [Locale.ChineseTraditional]: {
    genders: '女, 男, 非二元性別, 自訂, 不願透露',
    notes: '備註, 疾病, 受傷, 休息, 多日賽',
    colours: '藍色, 綠色, 紅色, 黃色, 紫色, 橙色, 青色, 灰色',
    zones: '耐力, 節奏, 甜區, 閾值, 最大攝氧量, 無氧, 衝刺',
    profiles:
      '等速, 長間歇, 短間歇, 閾值上下交替, 遞增, 階梯, 金字塔, 遞減, 高密度, 微爆發, 爆發, 強力開局, 爬坡, 踏頻練習, 力量, 波浪, 衝刺, 耐力加衝刺, 比賽模擬, 長距離騎乘, 恢復, 賽前活化, 測試, 初次騎乘',
  },
};

/**
 * Ids start at 1: a count of 5 gives 1, 2, 3, 4, 5, and 0 gives an empty list.
 */
const numbersUpTo = (count: number) => Array.from({ length: count }, (_, index) => index + 1);

/**
 * Pairs ids and texts by position into rows that all carry the same stamp. The field is a
 * parameter because the tables differ: zones put their name in text, while genders, notes and
 * profiles put it in name.
 */
function rowsOf(ids: readonly number[], list: string, field: string): Row[] {
  const texts = list.split(', ');
  // A forgotten text would give every later id the name of its neighbour, so a wrong count stops
  // the module from loading. The message quotes the list to show which language and table it
  // belongs to. The order of the texts cannot be checked here.
  if (texts.length !== ids.length) throw new Error(`${ids.length} texts are needed, not "${list}"`);
  return ids.map((id, position) => ({ id, [field]: texts[position], updated: PACKAGED }));
}

/**
 * Takes a colour's text by its display name instead of its place, so annotationColors may have
 * another order or other ids than PALETTE. A list therefore needs one text for each PALETTE entry,
 * in that order.
 */
function coloursOf(list: string): Row[] {
  const texts = list.split(', ');
  // For a colour whose display is at index 2 of PALETTE, German gives Rot and French Rouge.
  const textOf = (display: string) => texts[PALETTE.findIndex((colour) => colour.display === display)];
  // The row keeps the id and swaps the display for the translated one, so a colour has the same id
  // in each language.
  return annotationColors.map(({ id, display }) => ({ id, display: textOf(display), updated: PACKAGED }));
}

/**
 * Maps the path of each translated table to the function that makes its rows from one language's
 * texts. A new table needs a list in Texts, filled for each language, and an entry here; the
 * export below then picks it up by itself.
 */
const TABLES: Readonly<Record<string, (texts: Texts) => Row[]>> = {
  'v1/genders/:locale': ({ genders }) => rowsOf(numbersUpTo(GENDERS.length), genders, 'name'),
  'v1/annotationtypes/:locale': ({ notes }) => rowsOf(NOTES, notes, 'name'),
  'v1/annotationcolors/:locale': ({ colours }) => coloursOf(colours),
  'v1/progressions/:locale': ({ zones }) => rowsOf([...ZONE_NAMES.keys()], zones, 'text'),
  'v1/workoutprofiles/:locale': (texts) => rowsOf(numbersUpTo(profiles.length), texts.profiles, 'name'),
};

/** The texts by the path of their table, and by the language as addresses write it. */
export const translations = Object.entries(TABLES).map(([path, read]) => {
  // All rows are made once, when the module loads: 13 languages in each of 5 tables, so 65 sets. A
  // list of the wrong length therefore shows at start, not at the first request for that language.
  const byLocale = new Map(
    Object.entries(TEXTS).map(([locale, texts]): [string, Rows<Row>] => [locale.toLowerCase(), fixedRows(read(texts))]),
  );
  // Keys and argument are both in small letters, so the case of the locale in an address does not
  // matter. English and unknown locales give an empty table instead of undefined, so a caller need
  // not check.
  return { path, rowsIn: (locale: string) => byLocale.get(locale.toLowerCase()) ?? fixedRows<Row>([]) };
});
