/** Translations of the app's own texts, by the first two letters of the language tag. */
import type { appTexts } from './appTexts';

/**
 * The structure of `appTexts`, with any text in place of each English one, so that the compiler reports missing
 * translations.
 */
type Translated<Tree> = { readonly [Name in keyof Tree]: Tree[Name] extends string ? string : Translated<Tree[Name]> };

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
    editAddress: 'Editar o endereço',
  },
  pasteAddress: 'Endereço copiado',
  camera: { allow: 'Abrir ajustes' },
  screen: {
    failed: 'Algo deu errado nesta tela.',
    notLoaded: 'Não foi possível carregar esta tela. Verifique sua conexão.',
  },
  pin: {
    typed: '{{count}} de {{all}} dígitos',
    wrong: 'Esse era outro PIN. Tente de novo.',
    forgotten:
      'Esse era outro PIN. Se esqueceu o seu, só suas 12 palavras ajudam: apague o app, instale-o de novo e restaure a carteira. Sem as palavras, tudo se perderia, e contas importadas precisam das próprias chaves.',
    forgottenInBrowser:
      'Esse era outro PIN. Se esqueceu o seu, só suas 12 palavras ajudam: apague os dados deste site no navegador e restaure a carteira. Sem as palavras, tudo se perderia, e contas importadas precisam das próprias chaves.',
    biometryChanged:
      'As digitais ou os rostos que este aparelho conhece mudaram. Digite seu PIN. Você pode ativar isto de novo nos ajustes.',
  },
  tabs: { feed: 'Notícias', browser: 'Navegador', home: 'Carteira', swap: 'Troca', settings: 'Ajustes' },
  home: {
    hideAmounts: 'Esconder valores',
    showAmounts: 'Mostrar valores',
    notUpdated: 'Não foi possível atualizar os saldos. Tentar de novo',
  },
  error: {
    clipboardCopied: 'Não foi possível copiar. Tente de novo.',
    notUpdated: 'Não foi possível atualizar. Verifique sua conexão.',
    noRoom: 'Este aparelho não conseguiu guardar sua carteira. Libere espaço e tente de novo.',
  },
  addAccount: {
    fewer: 'Menos contas',
    more: 'Mais contas',
    failed: 'Não foi possível adicionar a conta. Tente de novo.',
    someFailed: 'Algumas contas não foram adicionadas. Tente de novo para as que faltam.',
  },
  freeze: {
    notOnChain:
      'Nada foi enviado a este endereço até hoje: será possível congelar TRX para ele quando alguém lhe enviar alguns.',
    unfreezeTo: 'Descongelar para: #{{address}}',
    closed: 'Esta rede TRON não aceita mais o congelamento que a carteira conhece. Seus TRX ficam como estão.',
  },
  send: {
    missingTrx: 'Faltam {{amount}} TRX para esta transferência. Com menos ela falharia e custaria os TRX que você tem.',
    refusedByContract: 'Este token recusa a transferência.',
    unsureAmount: 'Não há certeza de quanto deste token sairia. Volte e confira o valor.',
    tooSmall: 'Esta rede não aceita menos de {{amount}}.',
    otherTag: 'Este endereço já traz o tag {{tag}}. Use esse ou nenhum.',
    untouched: 'Nada saiu da sua conta. Você pode tentar de novo.',
    noRoom: 'Nada foi enviado: este aparelho não tem espaço para anotar o pagamento. Libere espaço e tente de novo.',
    stillWaiting: 'Sua transferência ainda está esperando.',
    unconfirmed: {
      title: 'AINDA NÃO CONFIRMADO',
      message:
        'A rede não respondeu. Isto pode estar a caminho: o histórico mostra quando for confirmado. Não envie de novo.',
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
      rateMoved: 'A cotação mudou. Veja o novo valor e confirme de novo.',
      noAnswer:
        'A exchange não respondeu, mas sua troca pode estar a caminho. “Tentar de novo” pergunta por este mesmo pagamento: você não paga duas vezes.',
      unconfirmed:
        'A rede não respondeu, mas sua troca pode estar a caminho. O histórico mostra quando for confirmada.',
    },
    open: {
      title: 'Trocar de novo?',
      message: 'Uma troca de {{amount}} {{base}} por {{quote}} pode estar a caminho. Veja antes seu histórico.',
      history: 'Ver histórico',
      goOn: 'Trocar de novo',
    },
  },
  staking: {
    partlyWithdrawn: 'Não foi possível retirar {{missing}} {{token}}. Tente de novo para o que falta.',
    frozenWithoutVote:
      'Seus TRX estão congelados, mas o voto não foi enviado. Não faça staking de novo: vote com eles.',
    voteUnanswered:
      'Seus TRX estão congelados, e o voto pode estar a caminho. Não faça staking de novo: congelaria mais.',
    withoutVote: 'Estes TRX estão congelados sem voto. Votar com eles não congela mais nada.',
    voteOnly: 'Estes TRX já estão congelados. Só falta o voto deles.',
  },
  submitTransaction: {
    exchange: {
      send: 'Pagar {{sendtoken}}',
      receive: 'Receber {{receivetoken}}',
      error: 'Seus tokens não chegaram. Podem estar a caminho: veja o histórico antes de pagar de novo.',
    },
  },
  restoreWallet: { unknownWord: '“{{word}}” não é uma das palavras que uma carteira usa.' },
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
    busy: 'Este aparelho não entregou as chaves, e seu PIN nem foi testado. Tente de novo. Se continuar, libere espaço no aparelho e reinicie-o.',
    lostTitle: 'Sua carteira não pode mais ser aberta',
    lost: 'A chave que a protege não está mais neste aparelho. Isso acontece ao mudar de celular. Suas moedas estão seguras: as doze palavras que você anotou trazem a carteira de volta.',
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
    candles: 'Mostrar velas',
    line: 'Mostrar uma linha',
  },
  updateAvailable: {
    title: 'Atualização disponível',
    message: 'Há uma nova versão da Pelora. Atualize para manter sua carteira segura e rápida.',
    notNow: 'Agora não',
    goToAppStore: 'Atualizar',
  },
};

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
    editAddress: 'Editar la dirección',
  },
  pasteAddress: 'Dirección copiada',
  camera: { allow: 'Abrir ajustes' },
  screen: {
    failed: 'Algo salió mal en esta pantalla.',
    notLoaded: 'No se pudo cargar esta pantalla. Revisa tu conexión.',
  },
  pin: {
    typed: '{{count}} de {{all}} dígitos',
    wrong: 'Ese era otro PIN. Inténtalo de nuevo.',
    forgotten:
      'Ese era otro PIN. Si olvidaste el tuyo, solo ayudan tus 12 palabras: elimina la app, instálala de nuevo y restaura la billetera. Sin las palabras se perdería todo, y las cuentas importadas necesitan sus propias claves.',
    forgottenInBrowser:
      'Ese era otro PIN. Si olvidaste el tuyo, solo ayudan tus 12 palabras: borra los datos de este sitio en el navegador y restaura la billetera. Sin las palabras se perdería todo, y las cuentas importadas necesitan sus propias claves.',
    biometryChanged:
      'Las huellas o los rostros que conoce este aparato han cambiado. Escribe tu PIN. Puedes volver a activar esto en los ajustes.',
  },
  tabs: { feed: 'Noticias', browser: 'Navegador', home: 'Billetera', swap: 'Intercambio', settings: 'Ajustes' },
  home: {
    hideAmounts: 'Ocultar importes',
    showAmounts: 'Mostrar importes',
    notUpdated: 'No se pudieron actualizar los saldos. Reintentar',
  },
  error: {
    clipboardCopied: 'No se pudo copiar. Inténtalo de nuevo.',
    notUpdated: 'No se pudo actualizar. Revisa tu conexión.',
    noRoom: 'Este dispositivo no pudo guardar tu billetera. Libera espacio e inténtalo de nuevo.',
  },
  addAccount: {
    fewer: 'Menos cuentas',
    more: 'Más cuentas',
    failed: 'No se pudo añadir la cuenta. Inténtalo de nuevo.',
    someFailed: 'Algunas cuentas no se añadieron. Inténtalo de nuevo con las que faltan.',
  },
  freeze: {
    notOnChain:
      'Nunca se envió nada a esta dirección: se podrá congelar TRX para ella cuando alguien le envíe algunos.',
    unfreezeTo: 'Descongelar para: #{{address}}',
    closed: 'Esta red TRON ya no acepta la congelación que conoce la billetera. Tus TRX quedan como están.',
  },
  send: {
    missingTrx: 'Te faltan {{amount}} TRX para esta transferencia. Con menos fallaría y costaría los TRX que tienes.',
    refusedByContract: 'Este token rechaza la transferencia.',
    unsureAmount: 'No hay certeza de cuánto de este token saldría. Vuelve y revisa el importe.',
    tooSmall: 'Esta red no acepta menos de {{amount}}.',
    otherTag: 'Esta dirección ya trae el tag {{tag}}. Usa ese o ninguno.',
    untouched: 'Nada ha salido de tu cuenta. Puedes intentarlo otra vez.',
    noRoom:
      'No se envió nada: este dispositivo no tiene espacio para anotar el pago. Libera espacio e inténtalo de nuevo.',
    stillWaiting: 'Tu transferencia sigue esperando.',
    unconfirmed: {
      title: 'AÚN SIN CONFIRMAR',
      message:
        'La red no respondió. Esto puede estar en camino: el historial muestra cuándo se confirma. No lo envíes otra vez.',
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
      rateMoved: 'La cotización cambió. Mira el nuevo importe y confirma otra vez.',
      noAnswer:
        'El exchange no respondió, pero tu intercambio puede estar en camino. “Reintentar” pregunta por este mismo pago: no pagas dos veces.',
      unconfirmed:
        'La red no respondió, pero tu intercambio puede estar en camino. El historial muestra cuándo se confirma.',
    },
    open: {
      title: '¿Cambiar otra vez?',
      message: 'Un cambio de {{amount}} {{base}} por {{quote}} puede estar en camino. Mira antes tu historial.',
      history: 'Ver historial',
      goOn: 'Cambiar otra vez',
    },
  },
  staking: {
    partlyWithdrawn: 'No se pudieron retirar {{missing}} {{token}}. Inténtalo de nuevo con lo que falta.',
    frozenWithoutVote: 'Tus TRX están congelados, pero el voto no salió. No hagas staking otra vez: vota con ellos.',
    voteUnanswered:
      'Tus TRX están congelados, y el voto puede estar en camino. No hagas staking otra vez: congelaría más.',
    withoutVote: 'Estos TRX están congelados sin voto. Votar con ellos no congela nada más.',
    voteOnly: 'Estos TRX ya están congelados. Solo les falta el voto.',
  },
  submitTransaction: {
    exchange: {
      send: 'Pagar {{sendtoken}}',
      receive: 'Recibir {{receivetoken}}',
      error: 'Tus tokens no han llegado. Pueden estar en camino: mira el historial antes de pagar otra vez.',
    },
  },
  restoreWallet: { unknownWord: '“{{word}}” no es una de las palabras que usa una billetera.' },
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
    busy: 'Este aparato no entregó las claves, y tu PIN ni siquiera se probó. Inténtalo de nuevo. Si sigue igual, libera espacio en el aparato y reinícialo.',
    lostTitle: 'Tu billetera ya no se puede abrir',
    lost: 'La clave que la protege ya no está en este aparato. Ocurre al cambiar de teléfono. Tus monedas están a salvo: las doce palabras que anotaste recuperan la billetera.',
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
    candles: 'Mostrar velas',
    line: 'Mostrar una línea',
  },
  updateAvailable: {
    title: 'Actualización disponible',
    message: 'Hay una nueva versión de Pelora. Actualiza para mantener tu billetera segura y rápida.',
    notNow: 'Ahora no',
    goToAppStore: 'Actualizar',
  },
};

export const appTextsAbroad: Readonly<Record<string, Translated<typeof appTexts>>> = { pt: portuguese, es: spanish };
