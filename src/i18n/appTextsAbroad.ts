/** Translations of the app's own texts, by the first two letters of the language tag. */
import type { appTexts } from './appTexts';

/**
 * The structure of `appTexts`, with any text in place of each English one, so that the compiler reports missing
 * translations.
 */
type Translated<Tree> = { readonly [Name in keyof Tree]: Tree[Name] extends string ? string : Translated<Tree[Name]> };

/**
 * The annotation makes the compiler reject both a name that is missing here and one that
 * `appTexts` lacks, so a text is added or removed in every language at once. It can't see inside
 * the strings. The names in double braces must therefore stay as they are in English,
 * untranslated, although the words around them may move: `pin.typed` needs `{{count}}` and
 * `{{all}}`, so that 2 and 6 give "2 de 6 dígitos". A misspelt or translated placeholder would
 * still compile, but the value passed under the English name would no longer match it.
 */
const portuguese: Translated<typeof appTexts> = {
  buttons: {
    search: 'Buscar',
    refresh: 'Atualizar',
    paste: 'Colar',
    scan: 'Escanear um código QR',
    skip: 'Pular',
    forward: 'Avançar',
    home: 'Início',
    more: 'Mais',
    addFavorite: 'Adicionar aos favoritos',
    removeFavorite: 'Remover dos favoritos',
    editUrl: 'Editar a URL',
  },
  pasteAddress: 'Endereço copiado',
  camera: { allow: 'Abrir ajustes' },
  screen: {
    failed: 'Algo deu errado nesta tela.',
    notLoaded: 'Não foi possível carregar esta tela. Verifique sua conexão.',
  },
  pin: {
    typed: '{{count}} de {{all}} dígitos',
    wrong: 'PIN errado. Tente de novo.',
    forgotten:
      'PIN errado. Se você o esqueceu, pode restaurar a carteira com suas 12 palavras: apague o app e instale-o de novo. Sem as palavras você perderia tudo. Contas importadas precisam das próprias chaves.',
    forgottenInBrowser:
      'PIN errado. Se você o esqueceu, pode restaurar a carteira com suas 12 palavras: apague os dados deste site no navegador. Sem as palavras você perderia tudo. Contas importadas precisam das próprias chaves.',
    biometryChanged:
      'As digitais ou os rostos deste aparelho mudaram. Digite seu PIN. Você pode ativar a biometria de novo nos ajustes.',
  },
  tabs: { feed: 'Notícias', browser: 'Navegador', home: 'Carteira', swap: 'Troca', settings: 'Ajustes' },
  home: {
    hideAmounts: 'Esconder valores',
    showAmounts: 'Mostrar valores',
    notUpdated: 'Não foi possível atualizar os saldos. Tentar de novo',
  },
  error: {
    clipboardCopied: 'Não foi possível copiar. Tente de novo.',
    notShared: 'Não foi possível compartilhar. Tente de novo.',
    notUpdated: 'Não foi possível atualizar. Verifique sua conexão.',
    noRoom: 'Não foi possível salvar sua carteira neste aparelho. Libere espaço e tente de novo.',
  },
  addAccount: {
    fewer: 'Menos contas',
    more: 'Mais contas',
    failed: 'Não foi possível adicionar a conta. Tente de novo.',
    someFailed: 'Algumas contas não foram adicionadas. Tente de novo para as que faltam.',
  },
  freeze: {
    notOnChain: 'Este endereço ainda não está ativo. Envie alguns TRX e depois você poderá congelar TRX para ele.',
    unfreezeTo: 'Descongelar para: #{{address}}',
    closed: 'Esta rede TRON não aceita mais este tipo de congelamento. Nada foi congelado.',
  },
  send: {
    missingTrx: 'Faltam {{amount}} TRX para esta transferência. Sem eles, ela falharia e mesmo assim custaria TRX.',
    refusedByContract: 'Este token não permite a transferência.',
    unsureAmount: 'Os decimais deste token são incertos. Volte e confira o valor.',
    tooSmall: 'O menor valor nesta rede é {{amount}}.',
    otherTag: 'Este endereço já contém a tag {{tag}}. Digite a mesma ou nenhuma.',
    untouched: 'Nada foi enviado. Você pode tentar de novo.',
    noRoom: 'Nada foi enviado, porque este aparelho está cheio. Libere espaço e tente de novo.',
    stillWaiting: 'Sua transferência ainda está pendente.',
    unconfirmed: {
      title: 'AINDA NÃO CONFIRMADO',
      message:
        'A rede não respondeu, mas sua transação ainda pode ser concluída. Não envie de novo. O histórico mostra quando ela for confirmada.',
    },
  },
  contract: {
    notSigned: 'Erro ao assinar a transação.',
    autoSign: 'Ativar a assinatura automática para as próximas transações',
    fast: 'Rápida',
    unlimited: 'ilimitado',
  },
  swap: {
    forHolders: 'Para quem tem CVLT',
    unknownDecimals: 'A carteira não conhece os decimais deste token.',
    error: {
      pairOff: 'No momento não é possível trocar {{base}} por {{quote}}.',
      rateMoved: 'A cotação mudou. Confira o novo valor e confirme de novo.',
      noAnswer:
        'A exchange não respondeu, mas sua troca ainda pode ser concluída. Pode tocar em “Tentar de novo” com segurança: você não paga duas vezes.',
      unconfirmed:
        'A rede não respondeu, mas sua troca ainda pode ser concluída. O histórico mostra quando ela for confirmada.',
    },
    open: {
      title: 'Trocar de novo?',
      message: 'Uma troca de {{amount}} {{base}} por {{quote}} ainda pode ser concluída. Veja antes seu histórico.',
      history: 'Ver histórico',
      goOn: 'Trocar de novo',
    },
  },
  staking: {
    partlyWithdrawn: 'Não foi possível retirar {{missing}} {{token}}. Tente de novo.',
    frozenWithoutVote:
      'Seus TRX estão congelados, mas o voto não foi enviado. Não faça staking de novo: vote com eles.',
    voteUnanswered:
      'Seus TRX estão congelados, mas o voto ainda não foi confirmado. Não faça staking de novo: isso congelaria mais TRX.',
    withoutVote: 'Estes TRX estão congelados, mas ainda não foram usados para votar. Votar não congela mais TRX.',
    voteOnly: 'Estes TRX já estão congelados. Este passo só vota com eles.',
  },
  submitTransaction: {
    exchange: {
      send: 'Pagar {{sendtoken}}',
      receive: 'Receber {{receivetoken}}',
      error: 'Seus tokens ainda não chegaram. Eles ainda podem chegar: veja o histórico antes de pagar de novo.',
    },
  },
  restoreWallet: { unknownWord: '“{{word}}” não pode ser uma das 12 palavras.' },
  recipient: { unknown: 'Desconhecido' },
  settings: {
    erasing: 'Apagando sua carteira…',
    currency: { later: 'Os valores aparecem na nova moeda assim que puderem ser atualizados.' },
    backupWallet: { error: 'Não foi possível ler o segredo desta conta.' },
  },
  transactionDetail: { asset: 'Ativo' },
  transactionDetails: { error: { notFound: 'Esta transação não está mais na lista.' } },
  feed: { smallerText: 'Texto menor', largerText: 'Texto maior' },
  review: { notSent: 'Não foi possível enviar sua avaliação. Tente de novo.' },
  keyStore: {
    busyTitle: 'Sua carteira não pode ser aberta agora',
    busy: 'Este aparelho não conseguiu ler suas chaves, e por isso seu PIN não foi verificado. Tente de novo. Se não adiantar, libere espaço no aparelho e reinicie-o.',
    lostTitle: 'Sua carteira não pode mais ser aberta',
    lost: 'A chave que a protege não está mais neste aparelho. Isso pode acontecer ao mudar de celular. Suas moedas estão seguras: restaure a carteira com suas 12 palavras. Contas importadas precisam das próprias chaves privadas.',
  },
  tokensList: {
    title: 'Tokens',
    placeHolder: 'Buscar moeda ou token',
    lowBalance: 'Ocultar saldos baixos',
    visible: 'Mostrar todos',
    tokenFilter: 'Ordenar por',
    noRecords: 'Nada encontrado',
  },
  selectToken: { title: 'Selecionar token', search: { placeholder: 'Buscar moeda ou token' } },
  tokenDetail: {
    send: 'Enviar',
    receive: 'Receber',
    ratings: 'Avaliações',
    chat: 'Chat',
    error: 'Não foi possível carregar o preço.',
    candles: 'Mostrar gráfico de velas',
    line: 'Mostrar gráfico de linha',
  },
  updateAvailable: {
    title: 'Atualização disponível',
    message: 'Há uma nova versão da Pelora. Atualize para manter sua carteira segura e rápida.',
    notNow: 'Agora não',
    goToAppStore: 'Atualizar',
  },
};

/**
 * Some texts differ on purpose in what they tell the user to do, and a new wording must keep that.
 * `send.unconfirmed` asks the user not to send again, because the first transaction may still go
 * through. `swap.error.noAnswer` invites a retry and promises that nothing is paid twice, while
 * `swap.error.unconfirmed` makes no such promise and points to the history. Likewise,
 * `staking.frozenWithoutVote` says to vote with the TRX that are already frozen, since staking
 * again would freeze more. `noAnswer` also quotes a button as “Reintentar”, so that word has to
 * match the button's label.
 */
const spanish: Translated<typeof appTexts> = {
  buttons: {
    search: 'Buscar',
    refresh: 'Actualizar',
    paste: 'Pegar',
    scan: 'Escanear un código QR',
    skip: 'Saltar',
    forward: 'Adelante',
    home: 'Inicio',
    more: 'Más',
    addFavorite: 'Añadir a favoritos',
    removeFavorite: 'Quitar de favoritos',
    editUrl: 'Editar la URL',
  },
  pasteAddress: 'Dirección copiada',
  camera: { allow: 'Abrir ajustes' },
  screen: {
    failed: 'Algo salió mal en esta pantalla.',
    notLoaded: 'No se pudo cargar esta pantalla. Revisa tu conexión.',
  },
  pin: {
    typed: '{{count}} de {{all}} dígitos',
    wrong: 'PIN incorrecto. Inténtalo de nuevo.',
    forgotten:
      'PIN incorrecto. Si lo olvidaste, puedes restaurar la billetera con tus 12 palabras: elimina la app e instálala de nuevo. Sin las palabras lo perderías todo. Las cuentas importadas necesitan sus propias claves.',
    forgottenInBrowser:
      'PIN incorrecto. Si lo olvidaste, puedes restaurar la billetera con tus 12 palabras: borra los datos de este sitio en el navegador. Sin las palabras lo perderías todo. Las cuentas importadas necesitan sus propias claves.',
    biometryChanged:
      'Las huellas o los rostros de este dispositivo han cambiado. Escribe tu PIN. Puedes volver a activar la biometría en los ajustes.',
  },
  tabs: { feed: 'Noticias', browser: 'Navegador', home: 'Billetera', swap: 'Intercambio', settings: 'Ajustes' },
  home: {
    hideAmounts: 'Ocultar importes',
    showAmounts: 'Mostrar importes',
    notUpdated: 'No se pudieron actualizar los saldos. Reintentar',
  },
  error: {
    clipboardCopied: 'No se pudo copiar. Inténtalo de nuevo.',
    notShared: 'No se pudo compartir. Inténtalo de nuevo.',
    notUpdated: 'No se pudo actualizar. Revisa tu conexión.',
    noRoom: 'No se pudo guardar tu billetera en este dispositivo. Libera espacio e inténtalo de nuevo.',
  },
  addAccount: {
    fewer: 'Menos cuentas',
    more: 'Más cuentas',
    failed: 'No se pudo añadir la cuenta. Inténtalo de nuevo.',
    someFailed: 'Algunas cuentas no se añadieron. Inténtalo de nuevo con las que faltan.',
  },
  freeze: {
    notOnChain: 'Esta dirección aún no está activa. Envíale algunos TRX y después podrás congelar TRX para ella.',
    unfreezeTo: 'Descongelar para: #{{address}}',
    closed: 'Esta red TRON ya no acepta este tipo de congelación. No se congeló nada.',
  },
  send: {
    missingTrx: 'Te faltan {{amount}} TRX para esta transferencia. Sin ellos fallaría, y aun así costaría TRX.',
    refusedByContract: 'Este token no permite la transferencia.',
    unsureAmount: 'Los decimales de este token son inciertos. Vuelve y revisa el importe.',
    tooSmall: 'El importe mínimo en esta red es {{amount}}.',
    otherTag: 'Esta dirección ya contiene la tag {{tag}}. Escribe la misma o ninguna.',
    untouched: 'No se envió nada. Puedes intentarlo otra vez.',
    noRoom: 'No se envió nada, porque este dispositivo está lleno. Libera espacio e inténtalo de nuevo.',
    stillWaiting: 'Tu transferencia sigue pendiente.',
    unconfirmed: {
      title: 'AÚN SIN CONFIRMAR',
      message:
        'La red no respondió, pero tu transacción aún puede completarse. No la envíes otra vez. El historial muestra cuándo se confirma.',
    },
  },
  contract: {
    notSigned: 'Error al firmar la transacción.',
    autoSign: 'Activar la firma automática para las próximas transacciones',
    fast: 'Rápida',
    unlimited: 'ilimitado',
  },
  swap: {
    forHolders: 'Para quienes tienen CVLT',
    unknownDecimals: 'La billetera no conoce los decimales de este token.',
    error: {
      pairOff: 'Por ahora no se puede cambiar {{base}} por {{quote}}.',
      rateMoved: 'La cotización cambió. Revisa el nuevo importe y confirma otra vez.',
      noAnswer:
        'El exchange no respondió, pero tu intercambio aún puede completarse. Puedes pulsar “Reintentar” con seguridad: no pagas dos veces.',
      unconfirmed:
        'La red no respondió, pero tu intercambio aún puede completarse. El historial muestra cuándo se confirma.',
    },
    open: {
      title: '¿Cambiar otra vez?',
      message: 'Un cambio de {{amount}} {{base}} por {{quote}} aún puede completarse. Mira antes tu historial.',
      history: 'Ver historial',
      goOn: 'Cambiar otra vez',
    },
  },
  staking: {
    partlyWithdrawn: 'No se pudieron retirar {{missing}} {{token}}. Inténtalo de nuevo.',
    frozenWithoutVote: 'Tus TRX están congelados, pero el voto no se envió. No hagas staking otra vez: vota con ellos.',
    voteUnanswered:
      'Tus TRX están congelados, pero el voto aún no está confirmado. No hagas staking otra vez: eso congelaría más TRX.',
    withoutVote: 'Estos TRX están congelados, pero aún no se han usado para votar. Votar no congela más TRX.',
    voteOnly: 'Estos TRX ya están congelados. Este paso solo vota con ellos.',
  },
  submitTransaction: {
    exchange: {
      send: 'Pagar {{sendtoken}}',
      receive: 'Recibir {{receivetoken}}',
      error: 'Tus tokens aún no han llegado. Todavía pueden llegar: mira el historial antes de pagar otra vez.',
    },
  },
  restoreWallet: { unknownWord: '“{{word}}” no puede ser una de las 12 palabras.' },
  recipient: { unknown: 'Desconocido' },
  settings: {
    erasing: 'Borrando tu billetera…',
    currency: { later: 'Los importes se muestran en la nueva moneda en cuanto se puedan actualizar.' },
    backupWallet: { error: 'No se pudo leer el secreto de esta cuenta.' },
  },
  transactionDetail: { asset: 'Activo' },
  transactionDetails: { error: { notFound: 'Esta transacción ya no está en la lista.' } },
  feed: { smallerText: 'Texto más pequeño', largerText: 'Texto más grande' },
  review: { notSent: 'No se pudo enviar tu valoración. Inténtalo de nuevo.' },
  keyStore: {
    busyTitle: 'Tu billetera no se puede abrir ahora',
    busy: 'Este dispositivo no pudo leer tus claves, y por eso tu PIN no se comprobó. Inténtalo de nuevo. Si no ayuda, libera espacio en el dispositivo y reinícialo.',
    lostTitle: 'Tu billetera ya no se puede abrir',
    lost: 'La clave que la protege ya no está en este dispositivo. Puede ocurrir al cambiar de teléfono. Tus monedas están a salvo: restaura la billetera con tus 12 palabras. Las cuentas importadas necesitan sus propias claves privadas.',
  },
  tokensList: {
    title: 'Tokens',
    placeHolder: 'Buscar moneda o token',
    lowBalance: 'Ocultar saldos bajos',
    visible: 'Mostrar todos',
    tokenFilter: 'Ordenar por',
    noRecords: 'No se encontró nada',
  },
  selectToken: { title: 'Seleccionar token', search: { placeholder: 'Buscar moneda o token' } },
  tokenDetail: {
    send: 'Enviar',
    receive: 'Recibir',
    ratings: 'Valoraciones',
    chat: 'Chat',
    error: 'No se pudo cargar el precio.',
    candles: 'Mostrar gráfico de velas',
    line: 'Mostrar gráfico de líneas',
  },
  updateAvailable: {
    title: 'Actualización disponible',
    message: 'Hay una nueva versión de Pelora. Actualiza para mantener tu billetera segura y rápida.',
    notNow: 'Ahora no',
    goToAppStore: 'Actualizar',
  },
};

/**
 * The keys are bare language codes, so a tag has to be shortened before the lookup: "pt-BR"
 * becomes "pt" and finds the Portuguese texts, while the whole tag finds nothing. English has no
 * entry, because its texts are `appTexts` itself. For "en", or a language without a translation
 * such as "de", the result is undefined. The type accepts any string as a key and doesn't mention
 * undefined in its values, so code that reads an entry has to allow for a missing one itself. A
 * further language needs its own constant of the type `Translated<typeof appTexts>` and an entry
 * here.
 */
export const appTextsAbroad: Readonly<Record<string, Translated<typeof appTexts>>> = { pt: portuguese, es: spanish };
